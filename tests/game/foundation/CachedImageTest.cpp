/*
 * Checks pictures that are fetched once and then kept in memory and in a file. MakeImage gives a
 * picture whose transfer is counted and waits for the shared answer, so a test decides when and
 * with what it ends. Asking for a texture may be served from memory, from the file or by a
 * transfer, and the promise, the counter and the file show which it was.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/draw/Texture.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/CachedImage.h"

#include <gtest/gtest.h>

using Engine::Image;
using Engine::Promise;

namespace {

class CachedImageTest : public testing::Test {
protected:
    CachedImage MakeImage(const std::string& url, float cacheSeconds = 600) {
        return {url, GamePaths::flagsPath().WithFileName(url), cacheSeconds,
                [this](Engine::Component&, const std::string&) {
                    ++transfers;
                    return answer.promise();
                }};
    }
    // A picture of this width, whose file appears in the folder when it has been transferred.
    void Answer(int width) { std::exchange(answer, {}).Resolve(Image(width, 1).ToPng()); }

    int WidthOf(const Promise<CachedImage::TexturePointer>& texture) {
        return texture.isResolved() ? texture.value()->image().width() : 0;
    }

    // Members are created in this order, and the listener is an object that needs the application
    // to exist.
    Engine::Application application;
    Engine::Component& listener = Engine::SceneObject::Create("listener").Add<Engine::Component>();
    Engine::Deferred<std::string> answer;
    int transfers = 0;
};

}  // namespace

TEST_F(CachedImageTest, OneTransferServesAllWhoStillExist) {
    const auto first = MakeImage("a").GetTexture2D(application.helper());
    const auto second = MakeImage("a").GetTexture2D(listener);
    // Whoever asked and is gone gets no answer, but must not stop the transfer for the other.
    listener.object().RemoveNow();
    Answer(5);
    EXPECT_EQ(WidthOf(first), 5);
    EXPECT_TRUE(second.isPending());
    EXPECT_EQ(WidthOf(MakeImage("a").GetTexture2D(application.helper())), 5);
    EXPECT_EQ(transfers, 1);
}

TEST_F(CachedImageTest, TheTwentyThatWereUsedLastStayInMemory) {
    const auto get = [&](int i) { return MakeImage(std::to_string(i), 0).GetTexture2D(listener); };
    for (int i = 0; i < 20; ++i) {
        get(i);
        Answer(1);
    }
    get(0);
    get(20);
    Answer(1);
    EXPECT_TRUE(get(0).isResolved());
    EXPECT_TRUE(get(1).isPending());
}

TEST_F(CachedImageTest, AnOldFileIsShownAndABrokenOneFetchedAnew) {
    const auto show = [&](const char* url) {
        const auto texture = MakeImage(url).GetTexture2D(listener);
        // Gives a stored file the time to arrive as a texture.
        application.RunFrame();
        return texture;
    };
    const auto store = [](const char* url, const std::string& bytes) {
        const Utils::Path file = GamePaths::flagsPath().WithFileName(url);
        file.WriteData(bytes);
        return file;
    };
    store("new", Image(2, 1).ToPng());
    application.clock.Advance(10);  // files are stamped by the real time, which may be ahead
    EXPECT_EQ(WidthOf(show("new")), 2);
    EXPECT_EQ(transfers, 0);

    const Utils::Path old = store("old", Image(3, 1).ToPng());
    // Beyond the 600 seconds that a file counts as fresh. The old picture is shown at once all the
    // same, and a transfer starts beside it.
    application.clock.Advance(710);
    EXPECT_EQ(WidthOf(show("old")), 3);
    EXPECT_EQ(transfers, 1);
    Answer(4);  // for the next time
    application.RunFrame();
    EXPECT_EQ(Image::Decode(old.ReadData()).width(), 4);

    store("broken", "no picture");
    const auto broken = show("broken");
    // A file that cannot be decoded is not an answer, so the promise waits for the transfer.
    EXPECT_TRUE(broken.isPending());
    answer.Resolve("no picture either");
    EXPECT_TRUE(broken.failure().message.starts_with("Failed to load image from data"));
    // After the failure nothing may still count as loading, or a later try would wait for a
    // transfer that has ended.
    EXPECT_FALSE(MakeImage("broken").isLoading());
}
