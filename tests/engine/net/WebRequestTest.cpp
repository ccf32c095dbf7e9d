/*
 * Checks web requests against small servers that run within the test. A request is sent for a
 * listening component and gives a promise, which is settled while the application runs its frames;
 * so a test sends, waits by running frames, and then looks at the answer and at what the server
 * received. Failures count as much as answers here: limits, redirects without end, silent or
 * closed servers, and a listener or program that ends too early.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/net/WebRequest.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"

#include <algorithm>
#include <latch>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class WebRequestTest : public testing::Test {
protected:
    Promise<WebAnswer> Send(const WebRequest& request) { return request.Send(listener); }
    void WaitFor(const Promise<WebAnswer>& promise) {
        // The limit lets a test fail at its checks, with the promise still pending, where it would
        // otherwise hang.
        for (int i = 0; promise.isPending() && i < 500; ++i) application->RunFrame();
    }

    // Optional, so that a test can end the application early. It is declared before the listener,
    // whose object needs it.
    std::optional<Application> application{std::in_place};
    Component& listener = SceneObject::Create("listener").Add<Component>();
};

}  // namespace

TEST_F(WebRequestTest, FormsArriveAsTheyWereSent) {
    // The length is given because the first byte is zero and would end the string. Line ends and
    // dashes could be taken for the borders between the parts of a form, and the other signs have
    // a meaning in encoded forms: %41 must not arrive as A.
    const std::string bytes("\0\r\n--\xFF&=%", 9), text = "a&b=c %41 \xC3\xA5+";
    const WebServer server([](const auto&) { return WebServer::Answer{"{}", 500}; });
    const auto plain = Send({server.address() + "plain", WebRequest::Form{{{"json", text}}, {}}});
    const auto withFile =
        Send({server.address() + "file", WebRequest::Form{{{"json", text}}, {{"blob", bytes}}}});
    WaitFor(plain);
    WaitFor(withFile);
    EXPECT_EQ(plain.value().status, 500);  // also an answer
    EXPECT_EQ(plain.value().body, "{}");
    // Both requests were on their way together, so they are told apart by their path and not by
    // their order.
    for (const auto& request : server.requests()) {
        EXPECT_EQ(request.fields.at("json"), text);
        if (request.path == "/plain")
            EXPECT_TRUE(request.files.empty());
        else
            EXPECT_EQ(request.files.at("blob"), bytes);
    }
    EXPECT_EQ(server.requests().size(), 2u);
}

TEST_F(WebRequestTest, TellsHowFarItIs) {
    // Large enough to arrive in many pieces, so that there is progress to tell before the end.
    const WebServer server([](const auto&) { return WebServer::Answer{std::string(20'000'000, 'x')}; });
    std::vector<double> progress;
    const auto answer = Send({server.address()});
    answer.Progress([&](double share) { progress.push_back(share); });
    WaitFor(answer);
    EXPECT_TRUE(answer.isResolved());
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    // A single call at the end would be sorted too; this asks for one from the first half.
    EXPECT_TRUE(std::ranges::any_of(progress, [](double share) { return share > 0 && share <= 0.5; }));
}

TEST_F(WebRequestTest, NoServerKeepsItBusyForEver) {
    const WebServer talker([](const auto&) { return WebServer::Answer{std::string(3'000'000, 'x')}; });
    // The answer is three times as large as allowed, and the request must fail instead of handing
    // over a part.
    const auto tooLong = Send({.url = talker.address(), .mostBytes = 1'000'000});
    WaitFor(tooLong);
    EXPECT_EQ(tooLong.failure().message, "WebRequest: The answer is too large");

    // Every answer leads on to another address of the same server, so only a limit on the number
    // of redirects ends this.
    const WebServer circle([](const auto&) { return WebServer::Answer{"/again", 302}; });
    const auto lost = Send({circle.address()});
    WaitFor(lost);
    EXPECT_TRUE(lost.isRejected());
    EXPECT_LT(circle.requests().size(), 10u);
}

TEST_F(WebRequestTest, AQueryGoesOnWithThatOfTheAddress) {
    const WebServer server([](const auto&) { return WebServer::Answer{}; });
    // The address has a query already, so the new pair must be joined to it, with its own & and =
    // escaped. Unescaped, the server would see a third field.
    WaitFor(Send({.url = server.address() + "?a=1", .query = {{"b", "2&3=?"}}}));
    const std::map<std::string, std::string> sent{{"a", "1"}, {"b", "2&3=?"}};
    EXPECT_EQ(server.requests().at(0).fields, sent);
}

TEST_F(WebRequestTest, ReadsNoFiles) {
    const TemporaryFolder folder;
    // The file exists and can be read, so the rejection is due to the kind of address and not to a
    // missing file.
    ReplaceFile(folder.path / "a", "content");
    const auto answer = Send({"file://" + (folder.path / "a").string()});
    WaitFor(answer);
    EXPECT_TRUE(answer.isRejected());
}

TEST_F(WebRequestTest, SaysWhyThereIsNoAnswer) {
    // Holds the server's handlers back until it is counted down. It is declared outside the block
    // because they refer to it and the server must go first.
    std::latch end(1);
    std::string closed;
    {
        const WebServer server([&](const auto&) {
            end.wait();
            return WebServer::Answer{};
        });
        // The timeout limits the whole request, while the patience further down is a separate
        // limit; either must end the wait for a server that says nothing.
        const auto slow = Send({.url = server.address(), .timeout = 0.2});
        WaitFor(slow);
        EXPECT_EQ(slow.failure().message, "WebRequest: Timed out");
        const auto silent = Send({.url = server.address(), .patience = 1});
        WaitFor(silent);
        EXPECT_TRUE(silent.isRejected());
        // Lets the waiting handlers return before the server is destroyed at the end of the block.
        end.count_down();
        closed = server.address();
    }
    // Nobody listens at this address any more. The wording of the failure is left open, only that
    // there is one.
    const auto refused = Send({closed});
    WaitFor(refused);
    EXPECT_FALSE(refused.failure().message.empty());
}

TEST_F(WebRequestTest, ARemovedListenerHearsNothingAndAnEndingProgramSendsWhatIsOnItsWay) {
    const WebServer server([](const auto&) { return WebServer::Answer{"late"}; });
    Component& other = SceneObject::Create("other").Add<Component>();
    const auto silent = WebRequest{server.address() + "silent"}.Send(other);
    const auto heard = Send({server.address() + "heard"});
    // Removed before a frame has run. The promise then stays pending for good, and the count at
    // the end shows that this request never reached the server.
    other.object().RemoveNow();
    WaitFor(heard);
    EXPECT_TRUE(heard.isResolved());
    EXPECT_TRUE(silent.isPending());

    // No frame runs between sending and the end of the application, so ending it has to see the
    // request through.
    Send({server.address() + "last"});
    application.reset();
    const auto requests = server.requests();
    EXPECT_EQ(requests.back().path, "/last");
    EXPECT_EQ(requests.size(), 2u);
}

TEST(OriginOfTest, IsTheServerThatWouldBeAsked) {
    // The origin has the host in small letters and always names the port, here the usual one for
    // https, and drops path and query.
    EXPECT_EQ(OriginOf("https://Example.org/a?b"), "https://example.org:443");
    // What stands before the @ is a user and a password, even if it looks like a host with a port.
    // The host that would be asked comes after it.
    EXPECT_EQ(OriginOf("http://127.0.0.1:80@evil.org/"), "http://evil.org:80");
    EXPECT_EQ(OriginOf("no address"), "");
}
