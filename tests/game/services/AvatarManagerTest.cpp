/*
 * Uploads, fetches and clears profile pictures with two players on two devices and one test
 * server. A new `Start` on the same device gives a fresh game that still has its files, which is
 * how the tests tell a picture in memory from one on disk. `Get` and `Upload` run the game until
 * the answer is there. The last test takes the whole way from a dropped photo to another player's
 * board.
 */
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/input/DroppedFiles.h"
#include "game/account/ChangeAvatarPopup.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/ProfilePicture.h"
#include "game/menus/boards/BoardRow.h"
#include "game/services/AvatarManager.h"
#include "tests/flows/Hand.h"
#include "tests/game/levels/OnlineTest.h"

using namespace Engine;
using AvatarManager::Avatar;

namespace {

// A square of one colour, so that any pixel tells whether the right picture has arrived.
std::shared_ptr<Texture> MakePicture(int side) {
    return std::make_shared<Texture>(Image(side, side, {200, 100, 50, 255}));
}

class AvatarTest : public OnlineTest {
protected:
    Promise<Avatar> Get(const std::string& userId) {
        return Settle(AvatarManager::GetAvatar(application->helper(), userId));
    }
    Promise<> Upload(int side) {
        return Settle(AvatarManager::UploadAvatar(application->helper(), MakePicture(side)));
    }

    const TestClient anna = SignUp(), bo = SignUp();
};

}  // namespace

TEST_F(AvatarTest, OthersSeeWhatAPlayerChooses) {
    Start(phone, anna);
    EXPECT_FALSE(Get(anna.userId).value().hasChosenAvatar);
    EXPECT_TRUE(Upload(40).isResolved());
    EXPECT_TRUE(UserDataManager::Get<ZarvoNet::Qrux::UserData::Stats>().data.hasChosenProfilePicture);
    EXPECT_EQ(Get(anna.userId).value().texture->image().width(), 40);

    Start(tablet, bo);
    // Two who ask at once get the same.
    const auto first = AvatarManager::GetAvatar(application->helper(), anna.userId);
    // The same texture object, not merely an equal one: the second request shares the answer of
    // the first.
    EXPECT_EQ(Get(anna.userId).value().texture, Settle(first).value().texture);
    EXPECT_EQ(first.value().texture->image().At(0, 0), (Image::Pixel{200, 100, 50, 255}));
    StopServer();
    // With the server stopped, a fresh game can have the picture from its files alone.
    Start(tablet, bo);
    EXPECT_TRUE(Get(anna.userId).value().hasChosenAvatar) << "it is in a file";

    StartServer();
    Start(phone, anna);
    EXPECT_TRUE(Settle(AvatarManager::ClearAvatar(application->helper())).isResolved());
    EXPECT_FALSE(Get(anna.userId).value().hasChosenAvatar);
}

TEST_F(AvatarTest, RefusesWhatIsBrokenOrHuge) {
    // The errors are expected here and would fill the output.
    Log::SetQuiet(true);
    Start(phone, anna);
    EXPECT_TRUE(Upload(1100).isRejected());
    EXPECT_FALSE(UserDataManager::Get<ZarvoNet::Qrux::UserData::Stats>().data.hasChosenProfilePicture);
    // Both would pass for pictures by their names alone.
    for (const std::string& file : {std::string("no picture"), MakePicture(1100)->image().ToPng()}) {
        // A fresh game for each file, so that the answer to the first cannot serve for the second.
        Start(phone, anna);
        // Puts the file where a downloaded picture of this player would lie. Neither text nor a
        // picture of 1100 pixels may be taken from there, so the player counts as one without a
        // choice.
        GamePaths::socialPicturesPath().WithFileName(bo.userId + ".png").WriteData(file);
        EXPECT_FALSE(Get(bo.userId).value().hasChosenAvatar);
    }
    // The id becomes part of a file name, so one that means a folder is refused.
    EXPECT_TRUE(Get("..").isRejected());
}

TEST_F(AvatarTest, APlayerCanDragAPictureOfHisOwnToTheGame) {
    Log::SetQuiet(true);
    Image photo(1700, 1200, {0, 0, 0, 255});
    // Paints the middle square and leaves black bars at the sides: (1700 - 1200) / 2 = 250, so it
    // reaches from 250 to 1449.
    for (int y = 0; y < 1200; ++y)
        for (int x = 250; x < 1450; ++x) photo.At(x, y) = {200, 100, 50, 255};
    ReplaceFile(phone.path / "photo.jpg", photo.ToJpeg());
    ReplaceFile(phone.path / "notes.txt", "no picture");

    Start(phone, anna);
    ChangeAvatarPopup::Open()->Init({});
    application->RunFor(1);
    DroppedFiles::Drop((phone.path / "notes.txt").string());
    application->RunFor(1);
    EXPECT_TRUE(dynamic_cast<GenericErrorPopup*>(Popup<>::current()));
    // The error lies on top and has to go before the popup below can be used again.
    Popup<>::current()->Close();
    DroppedFiles::Drop((phone.path / "photo.jpg").string());
    application->RunFor(1);
    Hand::Click("ChangeAvatarPopup/Panel/Confirm");
    // Waits for the upload to close the popup, but for 200 frames at most, so that a failure ends
    // the test instead of hanging it.
    for (int i = 0; Popup<>::current() && i < 200; ++i) application->RunFrame();
    EXPECT_FALSE(Popup<>::current());

    Start(tablet, bo);
    BoardRow& row = *Resources::Load<Template>("Board/Row")->Instantiate().Find<BoardRow>();
    row.Show(1, {.userId = anna.userId, .username = "Anna"}, "1:02");
    // The answer is not needed. Waiting for it gives the row's own request the time to finish.
    Get(anna.userId);
    const Image& seen = row.avatar->avatarImage->texture->image();
    EXPECT_EQ(seen.width(), 300) << "on a board, too";
    EXPECT_EQ(seen.height(), 300);
    // The square of 1200 shrinks by 4, so column 2 comes from about 8 pixels inside its edge. Had
    // the whole photo been squeezed, this column would be black. JPEG changes colours a little,
    // hence the tolerance.
    EXPECT_NEAR(seen.At(2, 150)[0], 200, 5) << "its middle, to the edge";
}
