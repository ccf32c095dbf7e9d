/*
 * Tests the whole server over real HTTP. The fixture starts a Server on a temporary folder, and
 * three clients talk to it: nobody, who has no account, and anna and bo, who have signed in.
 * Restart puts a new server on the same folder, so whatever is read after it must have come from
 * the disk, while Run changes the database behind the server's back. The HttpServerTest cases
 * start a bare HttpServer with a handler of their own instead. SlowClient writes raw bytes to
 * either, to show what clients that send or read badly do to the others.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/PlayerData.h"
#include "game/backend/api/Services.h"
#include "game/backend/api/Tracks.h"
#include "game/levels/LevelDataFormat.h"
#include "server/Calendar.h"
#include "server/Database.h"
#include "server/GameData.h"
#include "server/HttpServer.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <deque>
#include <future>
#include <latch>
#include <thread>

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace ZarvoNet;
using namespace ZarvoNet::API;
using namespace ZarvoNet::API::Qrux;
using enum Quorvex::Net::ResponseStatus;

namespace {

// The members are built in the order in which they stand: the folder, the server on it, then the
// clients that sign in there. They go in reverse, so the server has stopped before its folder
// object goes.
class ServerTest : public testing::Test {
protected:
    // Stops the server and starts one on the same files.
    void Restart(const std::vector<std::string>& proxies = {}) {
        // The old server has to go first. A plain assignment would build the new one while the old
        // one still had the files open.
        server.reset();
        server = std::make_unique<BackEnd::Server>(
            BackEnd::Server::Options{.dataFolder = folder.path, .proxies = proxies});
        for (TestClient* client : {&nobody, &anna, &bo}) {
            // The clients keep their accounts, but the new server may have another port, and so
            // another url.
            client->url = server->url();
            client->ownerPassword = server->ownerPassword();
        }
    }

    // Reaches into the server's database beside the server.
    template <class... Values>
    void Run(std::string_view sql, const Values&... values) {
        // A connection of its own for each statement, closed again at once, so that it holds no
        // lock on the file while the server goes on.
        BackEnd::Database(folder.path / "server.sqlite").Run(sql, values...);
    }

    TemporaryFolder folder;
    std::unique_ptr<BackEnd::Server> server =
        std::make_unique<BackEnd::Server>(BackEnd::Server::Options{folder.path});
    TestClient nobody{*server};
    TestClient anna = TestClient(*server).SignIn();
    TestClient bo = TestClient(*server).SignIn();
    // The length is given because the text contains a zero byte, at which the constructor without
    // a length would stop. So the uploads below also show that zero bytes survive storing and
    // reading.
    const std::string file{"\xCE\xFA\x55\x0A\0 a file", 11};
    const std::string level = BackEnd::GameData::Levels().front();
    const std::string track = LevelDataFormat::Write(LevelData());
    const std::string picture =
        Engine::ReadFile(Engine::Application::Options().assetsFolder / "flags" / "se.png");
};

// A flat track of so many metres.
std::string TrackOf(float length) {
    LevelData level;
    // Only the last point of the default level is moved, so its x decides how long the track is.
    // Zero and a million metres are both refused below.
    level.trackData.points.back()->position.x = length;
    return LevelDataFormat::Write(level);
}

// A client who says no more than he is told to.
class SlowClient {
public:
    explicit SlowClient(const std::string& url, std::string_view text) {
        const sockaddr_in address{
            .sin_family = AF_INET,
            .sin_port = htons(static_cast<uint16_t>(std::stoi(url.substr(url.rfind(':') + 1)))),
            .sin_addr = {htonl(INADDR_LOOPBACK)}};
        // isOpen says that the connection was made and that the whole text went out. The write
        // blocks while the server does not read, so a long text also shows that the server keeps
        // taking it.
        isOpen = connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 &&
                 write(socket, text.data(), text.size()) == static_cast<ssize_t>(text.size());
    }
    ~SlowClient() { close(socket); }
    SlowClient(const SlowClient&) = delete;

    // Does a single read, which blocks until something comes and returns at most 10,000 bytes. An
    // error counts as 0 bytes, so an empty answer means either that or the end of the connection.
    // Whoever wants a long answer has to call it repeatedly.
    std::string Read() const {
        std::string answer(10'000, '\0');
        answer.resize(static_cast<size_t>(std::max<ssize_t>(read(socket, answer.data(), answer.size()), 0)));
        return answer;
    }

    bool isOpen = false;

private:
    // The :: is needed because the member hides the function of the same name. The initialiser
    // runs before the constructor's body, which already uses the socket.
    const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
};

TEST_F(ServerTest, BrokenRequestsFailAndChangeNothing) {
    const std::string draftId =
        anna.Upload<UploadLevelDraft>({.name = "Dunes", .environment = "quarry"}, file).draftId;
    const std::string levelId =
        anna.Upload<PublishLevel>({.name = "Dunes", .laps = 1, .environment = "quarry"}, track).levelId;
    ASSERT_FALSE(draftId.empty() || levelId.empty());

    TestClient wrongPassword = anna;
    // One bit of the last character changes, so the password keeps its length and all but that
    // character is right.
    wrongPassword.password.back() ^= 1;
    TestClient noPassword = anna;
    noPassword.password.clear();
    TestClient pathLikeId = anna;
    pathLikeId.userId = "../" + anna.userId;

    const std::string replace =
        R"({"uploaded":true,"name":"Mine","environment":"quarry","draftId":")" + draftId + "\"}";
    // Bo sends this form cut short. Whole, it would be refused because the draft is anna's, as the
    // same request is in the table, so WRONG_PARAMETERS shows that the missing end is noticed
    // before the draft's owner is looked at.
    const std::string form = TestClient::Form({{"json", bo.Envelope(replace)}, {"draft", file}});
    const std::string multipart = "multipart/form-data; boundary=part";
    const std::string time = R"({"uploaded":true,"boardIds":[")" + level + R"("],"time":)";
    const std::string publish =
        R"({"uploaded":true,"name":"Mine","laps":1,"environment":"quarry","environmentVariation":""})";
    std::string hugePicture = picture;
    // The width of a PNG stands in bytes 16 to 19, after 8 bytes of signature, 4 of length and 4
    // of chunk type. The highest byte comes first, so a 1 in byte 17 counts 65,536.
    hugePicture[17] = 1;  // 65,536 pixels wide and more

    // SQLite changes this number with everything that another connection writes.
    BackEnd::Database watcher(folder.path / "server.sqlite");
    // Read after the uploads above, so that only the requests of the table can change it. The same
    // connection has to ask again at the end, as the numbers of two connections cannot be
    // compared.
    const auto version = watcher.Find<int64_t>("PRAGMA data_version");
    // The requests go out while the table is built, one after the other from top to bottom, and
    // are judged afterwards. The envelopes include 100,000 nested brackets, which would exhaust
    // the stack of a parser that recurses without a limit, and a body of 33 << 20 bytes, which is
    // 34,603,008.
    const std::pair<Quorvex::Net::ResponseStatus, std::string> answers[] = {
        // Envelopes
        {WRONG_PARAMETERS, anna.Exchange("updateuser", "nothing")},
        {WRONG_PARAMETERS, anna.Exchange("updateuser", "json=")},
        {WRONG_PARAMETERS, anna.Exchange("updateuser", "json={\"data\":")},
        {WRONG_PARAMETERS, anna.Exchange("updateuser", "json=[]")},
        {WRONG_PARAMETERS, anna.Exchange("updateuser", "json=" + std::string(100'000, '['))},
        {WRONG_PARAMETERS, anna.Exchange("updateuser", "json=" + std::string(33 << 20, 'x'))},
        {WRONG_PARAMETERS, anna.Send("updateuser", R"({"username":["Anna"]})")},
        {WRONG_PARAMETERS, anna.Send("updateuser", "null")},
        {FAILED, anna.Send("updateuser", R"({"username":"'; DROP TABLE users"})")},
        {FAILED, anna.Send("qrux/deleteworld", "{}")},
        {FAILED, anna.Send("../../etc/passwd", "{}")},
        // Accounts
        {INVALID_CREDENTIALS, nobody.Send<GetLevelDrafts>({})},
        {INVALID_CREDENTIALS, wrongPassword.Send<UpdateUser>({"Anna"})},
        {INVALID_CREDENTIALS, noPassword.Send<UpdateUser>({"Anna"})},
        {INVALID_CREDENTIALS, pathLikeId.Send<UpdateUser>({"Anna"})},
        {FAILED, anna.Send<UpdateLevelPack>({"zone1", {{levelId}}})},
        // What belongs to others, or to nobody
        {BELONGS_TO_OTHER_USER, bo.Send<DownloadLevelDraft>({draftId})},
        {BELONGS_TO_OTHER_USER, bo.Send<DeleteLevelDraft>({draftId})},
        {BELONGS_TO_OTHER_USER, bo.Send("qrux/uploadleveldraft", replace, {{"draft", file}})},
        {BELONGS_TO_OTHER_USER, bo.Send<DeletePublishedLevel>({levelId})},
        {FAILED, bo.Send<DownloadLevelDraft>({"../" + draftId})},
        {FAILED, nobody.Send<GetBlob>({"../server.sqlite"})},
        // Files
        {WRONG_PARAMETERS, bo.Exchange("qrux/uploadleveldraft", form.substr(0, form.size() - 20), multipart)},
        {WRONG_PARAMETERS, bo.Exchange("qrux/uploadleveldraft", form.substr(0, 100), multipart)},
        {WRONG_PARAMETERS, anna.Send<UploadLevelDraft>({.draftId = "../x", .name = "A", .environment = "b"})},
        {WRONG_PARAMETERS, anna.Send("qrux/uploadleveldraft", replace)},
        {WRONG_PARAMETERS, anna.Send("qrux/uploadleveldraft", replace, {{"draft", ""}})},
        {WRONG_PARAMETERS, anna.Send("qrux/uploadleveldraft", replace, {{"draft", R"({"result":1})"}})},
        {WRONG_PARAMETERS, anna.Send("uploaduseravatar", R"({"uploaded":true})", {{"blob", "GIF89a"}})},
        {WRONG_PARAMETERS, anna.Send("uploaduseravatar", R"({"uploaded":true})", {{"blob", hugePicture}})},
        {WRONG_PARAMETERS, anna.Send("qrux/publishlevel", publish, {{"level", track.substr(0, 60)}})},
        {WRONG_PARAMETERS, anna.Send("qrux/publishlevel", publish, {{"level", TrackOf(1'000'000)}})},
        {WRONG_PARAMETERS, anna.Send("qrux/publishlevel", publish, {{"level", TrackOf(0)}})},
        {WRONG_PARAMETERS, anna.Send<PublishLevel>({.name = "A\nB", .laps = 1, .environment = "quarry"})},
        {WRONG_PARAMETERS,
         anna.Send("qrux/sethighscore", time + "60}", {{"blob", std::string(5'000'000, 'x')}})},
        {WRONG_PARAMETERS, anna.Send("qrux/sethighscore", time + "60}", {{"blob", file}})},
        // Values
        {WRONG_PARAMETERS, anna.Send("qrux/sethighscore", time + "-1}", {{"blob", file}})},
        {WRONG_PARAMETERS, anna.Send("qrux/sethighscore", time + "\"NaN\"}", {{"blob", file}})},
        {FAILED, anna.Send<SetHighscore>({.boardIds = {level, "junk"}, .time = 60})},
        {FAILED, anna.Send<SetHighscore>({.boardIds = {level + "|XX"}, .time = 60})},
        {FAILED, anna.Send<SetHighscore>({.boardIds = {"event1|overall"}, .time = 60})},  // long over
        {WRONG_PARAMETERS,
         anna.Send<SetUserData>({{{"A+a", "1", false, 1}, {std::string(200, 'A'), "1", false, 1}}})},
        {WRONG_PARAMETERS, anna.Send<SynchronizeWallet>({.soft = {5, 0, 0}, .hard = {-1, 0, 0}})},
        {WRONG_PARAMETERS, anna.Send<GetPublishedLevels>({.cursor = "1 OR 1"})},
    };
    for (size_t i = 0; i < std::size(answers); ++i) {
        // No answer at all is told apart from a wrong status, and ends the test before StatusOf
        // has to read an empty text. The index counts the rows from 0.
        ASSERT_NE(answers[i].second, "") << "request " << i;
        EXPECT_EQ(StatusOf(answers[i].second), answers[i].first)
            << "request " << i << ": " << answers[i].second;
    }
    EXPECT_EQ(watcher.Find<int64_t>("PRAGMA data_version"), version);
}

TEST_F(ServerTest, AccountsKeepTheirNamesAndAllTheirPasswords) {
    EXPECT_EQ(anna.Ask<UpdateUser>({"Anna"}).status, SUCCESS);
    EXPECT_EQ(anna.Ask<UpdateUser>({"Anna"}).status, SUCCESS);  // the first answer may have been lost
    // Names that differ only in case count as the same one, so anna's name is taken for bo.
    EXPECT_EQ(bo.Ask<UpdateUser>({"ANNA"}).status, FAILED);
    EXPECT_EQ(bo.Ask<UpdateUser>({"No"}).status, FAILED);
    EXPECT_EQ(nobody.Ask<API::Qrux::GetUser>({anna.userId}).user.username, "Anna");

    // The same player signs in on two devices.
    const auto first = nobody.Ask<LoginGameCenter>({.playerId = "G:1", .name = "Cleo"});
    const auto second = nobody.Ask<LoginGameCenter>({.playerId = "G:1", .name = "Cleo"});
    EXPECT_EQ(first.userId, second.userId);
    // Each login hands out a new password and leaves the earlier one valid. Otherwise signing in
    // on the second device would lock out the first, which the loop below would notice.
    EXPECT_NE(first.password, second.password);
    TestClient device(*server);
    for (const LoginResponse& login : {first, second}) {
        device.userId = login.userId;
        device.password = login.password;
        EXPECT_EQ(device.Ask<GetLevelDrafts>().status, SUCCESS);
    }

    const IsConnected::Request identity{.gameCenterId = "G:1"};
    EXPECT_EQ(nobody.Ask<IsConnected>(identity).userId, "");  // it has no name yet
    EXPECT_EQ(device.Ask<UpdateUser>({"Cleo"}).status, SUCCESS);
    EXPECT_EQ(nobody.Ask<IsConnected>(identity).userId, first.userId);
    // A name stays available to the identity whose account already has it. The same question
    // without the identity gets the opposite answer.
    EXPECT_TRUE(nobody.Ask<IsUsernameAvailable>({"Cleo", identity}).available);
    EXPECT_FALSE(nobody.Ask<IsUsernameAvailable>({"Cleo"}).available);
    EXPECT_TRUE(nobody.Ask<IsUsernameAvailable>({nobody.Ask<GetUsernameSuggestion>().username}).available);
}

TEST_F(ServerTest, TakesOverUnknownAccountsOnlyFromItsOwner) {
    TestClient old(*server);
    old.userId = "fromAnotherDatabase";
    old.password = "secret";
    // The server has never seen this id. Since the client also gives the owner's password, the
    // account is created with the password that came along.
    EXPECT_EQ(old.Ask<GetLevelDrafts>().status, SUCCESS);
    old.password = "guess";
    // The account now exists with its password, so the owner's password does not help a wrong one.
    EXPECT_EQ(old.Ask<GetLevelDrafts>().status, INVALID_CREDENTIALS);

    // Another unknown id, now without the owner's password, so that only this differs from the
    // first case.
    old.userId = "unknown";
    old.ownerPassword.clear();
    EXPECT_EQ(old.Ask<GetLevelDrafts>().status, INVALID_CREDENTIALS);
}

// They tell nothing of versions, only when they last had the draft and which device they are.
TEST_F(ServerTest, KeepsBothVersionsOfADraftAlsoForOlderClients) {
    UploadLevelDraft::Request phone{.name = "Dunes", .environment = "quarry", .copyId = "phone"};
    // The first upload has no id and gets one. From here on the phone names its draft by it.
    phone.draftId = anna.Upload<UploadLevelDraft>(phone, file).draftId;
    // The same device sends the same name and content without an id, as it would if the first
    // answer had not arrived. It has to get the existing draft and not a second one.
    const auto first =
        anna.Upload<UploadLevelDraft>({.name = "Dunes", .environment = "quarry", .copyId = "phone"}, file);
    EXPECT_EQ(first.draftId, phone.draftId);  // its answer was lost
    UploadLevelDraft::Request tablet = phone;
    tablet.copyId = "tablet";
    EXPECT_EQ(anna.Upload<UploadLevelDraft>(tablet, file).draftId, phone.draftId);  // it is the same one
    // The tablet has never had the stored version, so its changed content goes into a draft of its
    // own. Its second upload still names the phone's draft but has to land in that same copy: a
    // further copy would be "Dunes 3" or make three drafts, where two are counted below.
    for (int i = 0; i < 2; ++i) {  // sent again, and changed in between
        const auto other = anna.Upload<UploadLevelDraft>(tablet, file + "tablet" + std::to_string(i));
        EXPECT_NE(other.draftId, phone.draftId);
        EXPECT_EQ(other.name, "Dunes 2");
    }
    // The phone now says that it had the draft after the last change to it, so its new content
    // replaces the old one and makes no copy.
    phone.lastSynced = anna.Ask<ZarvoNet::API::GetServerTime>().serverTime;
    EXPECT_EQ(anna.Upload<UploadLevelDraft>(phone, file + "phone").draftId, phone.draftId);
    EXPECT_EQ(anna.Ask<GetLevelDrafts>().drafts.size(), 2u);
    EXPECT_EQ(anna.Send<DownloadLevelDraft>({*phone.draftId}), file + "phone");
}

TEST_F(ServerTest, KeepsDraftsAndPictures) {
    UploadLevelDraft::Request draft{.name = "Dunes", .environment = "quarry", .targetBikeTier = 2};
    draft.draftId = anna.Upload<UploadLevelDraft>(draft, file).draftId;
    draft.name.clear();
    // "é" takes two bytes in UTF-8, so the name has 120 bytes but 60 characters, and the limit has
    // to count characters.
    for (int i = 0; i < 60; ++i) draft.name += "é";  // as long as a name may be
    EXPECT_EQ(anna.Upload<UploadLevelDraft>(draft, file + "!").draftId, draft.draftId);
    Restart();

    const auto drafts = anna.Ask<GetLevelDrafts>().drafts;
    ASSERT_EQ(drafts.size(), 1u);
    EXPECT_EQ(drafts[0].name, draft.name);
    EXPECT_EQ(anna.Send<DownloadLevelDraft>({*draft.draftId}), file + "!");
    EXPECT_EQ(anna.Ask<DeleteLevelDraft>({*draft.draftId}).status, SUCCESS);
    // Deleting a draft that is already gone succeeds too, so a client whose first answer was lost
    // can simply ask again.
    EXPECT_EQ(anna.Ask<DeleteLevelDraft>({*draft.draftId}).status, SUCCESS);
    EXPECT_TRUE(anna.Ask<GetLevelDrafts>().drafts.empty());
    // Another device still has it, and has changed it.
    EXPECT_EQ(anna.Upload<UploadLevelDraft>(draft, file).draftId, draft.draftId);

    EXPECT_EQ(anna.Upload<UploadAvatar>({}, picture).status, SUCCESS);
    const std::string address = anna.Ask<GetAvatar>({anna.userId}).imageUrl;
    // The address begins with the server's own url, which is cut off because Exchange takes a
    // path. The picture has to be found with "=s300" appended to it as well.
    const std::string path = address.substr(server->url().size()) + "=s300";
    EXPECT_EQ(anna.Exchange(path), picture);
    EXPECT_EQ(anna.Ask<ClearAvatar>().status, SUCCESS);
    EXPECT_FALSE(anna.Ask<GetAvatar>({anna.userId}).hasChosenAvatar);
    // The old address must stop working once the picture is cleared, also for someone who has kept
    // it.
    EXPECT_EQ(anna.Exchange(path), "");

    EXPECT_TRUE(nobody.Exchange("/flags/png250px/se.png").starts_with("\x89PNG"));
    EXPECT_EQ(nobody.Exchange("/flags/png250px/../../textures/Grain.png"), "");
}

TEST_F(ServerTest, GivesPartsOfFiles) {
    const std::string path = "/videos/racing.webm", film = nobody.Exchange(path);
    const size_t size = film.size();
    ASSERT_GT(size, 5000u);
    // With a film of 6,000 bytes these are "5997" and "6000". The range "5997-60009" then reaches
    // beyond the end and gives the last 3 bytes, while "6000-" begins behind the last byte.
    const std::string nearEnd = std::to_string(size - 3), end = std::to_string(size);
    // A range that cannot be met, runs backwards or has several parts gives the whole film, as if
    // none had been asked for.
    const std::pair<std::string, std::string> cases[]{{"0-3", film.substr(0, 4)},
                                                      {"5000-", film.substr(5000)},
                                                      {nearEnd + "-" + end + "9", film.substr(size - 3)},
                                                      {end + "-", film},
                                                      {"9-5", film},
                                                      {"0-3,7-9", film}};
    for (const auto& [range, part] : cases) {
        nobody.range = range;
        // Compared inside EXPECT_TRUE so that a failure prints the range, where EXPECT_EQ would
        // print both films.
        EXPECT_TRUE(nobody.Exchange(path) == part) << range;
    }
}

TEST_F(ServerTest, KnowsTheLevelsOfTheGame) {
    // The attempts are sent before the restart, so the 3 below must have been stored, although the
    // level itself comes with the game and was published by nobody.
    anna.Ask<UpdateLevelProgress>({level, LevelProgress::Gold, 3});
    Restart();
    const auto known = nobody.Ask<GetPublishedLevelsFromIds>({{level}});
    ASSERT_TRUE(known.levels.contains(level));
    EXPECT_FALSE(known.levels.at(level).name.empty());
    EXPECT_EQ(known.levels.at(level).globalAttempts, 3);
    EXPECT_GT(nobody.Send<DownloadLevel>({level}).size(), 10'000u);
    EXPECT_TRUE(nobody.Ask<GetPublishedLevels>({}).levels.empty());  // those of players
}

TEST_F(ServerTest, ListsAndKeepsPublishedTracks) {
    std::vector<std::string> ids;
    for (const char* name : {"Delta", "alpha", "Charlie"})
        ids.push_back(
            anna.Upload<PublishLevel>({.name = name, .laps = 1, .environment = "Quarry"}, track).levelId);
    const PublishLevel::Request again{.name = "Delta", .laps = 1, .environment = "Quarry"};
    EXPECT_EQ(anna.Upload<PublishLevel>(again, track).levelId,
              ids[0]);  // the first answer may have been lost
    // Asked in lower case while the track is called "Delta", so case makes no difference here
    // either.
    EXPECT_FALSE(bo.Ask<GetIsPublishedLevelNameAvailable>({"delta"}).available);
    EXPECT_EQ(nobody.Send<DownloadLevel>({ids[0]}), track);

    // Pages of two make three names fill one page and half of the next. The order ignores case: by
    // bytes, "alpha" would come last, as small letters follow the capital ones.
    GetPublishedLevels::Request request{.order = PublishedLevel::Order::NameAsc, .pageSize = 2};
    const auto first = nobody.Ask<GetPublishedLevels>(request);
    request.cursor = first.cursor;
    const auto second = nobody.Ask<GetPublishedLevels>(request);
    ASSERT_EQ(first.levels.size(), 2u);
    ASSERT_EQ(second.levels.size(), 1u);
    EXPECT_EQ(first.levels[0].name + first.levels[1].name + second.levels[0].name, "alphaCharlieDelta");
    // The last page has no cursor, which is how a client knows that it can stop asking.
    EXPECT_EQ(second.cursor, std::nullopt);
    // Four uploads but three slots: the repeated "Delta" was recognised and not counted again.
    EXPECT_EQ(anna.Ask<GetPublishedLevelsFromUser>().usedSlots, 3);

    bo.Ask<MarkFavoriteLevel>({ids[1], true});
    bo.Ask<UpdateLevelProgress>({ids[1], LevelProgress::Gold, 3});
    // Attempts are added up, 3 + 4 = 7, and a report without progress leaves the gold as it is.
    bo.Ask<UpdateLevelProgress>({ids[1], std::nullopt, 4});
    const auto known = bo.Ask<GetPublishedLevelsFromIds>({{ids[1], "other"}});
    EXPECT_EQ(known.missingLevels, std::vector<std::string>{"other"});
    ASSERT_TRUE(known.levels.contains(ids[1]));
    const PublishedLevel& ridden = known.levels.at(ids[1]);
    EXPECT_TRUE(ridden.isFavorite);
    EXPECT_EQ(ridden.progress, LevelProgress::Gold);
    EXPECT_EQ(ridden.playerAttempts, 7);
    EXPECT_EQ(ridden.globalAttempts, 7);

    // A moderator's pack keeps its tracks from being deleted.
    EXPECT_EQ(nobody.Ask<GetLevelPack>({"zone99"}).status, FAILED);
    EXPECT_EQ(nobody.Ask<GetLevelPack>({"zone1"}).levelIds.size(), 13u);
    // Nothing in the client's interface makes a moderator, so the database is changed directly.
    // The running server has to notice it for the next request, which would otherwise be refused.
    Run("UPDATE users SET authentication = 1 WHERE id = ?", bo.userId);
    bo.Ask<UpdateLevelPack>({.packId = "zone1", .levelIds = {{ids[2], ids[1]}}});
    Restart();
    EXPECT_EQ(nobody.Ask<GetLevelPack>({"zone1"}).levelIds, (std::vector{ids[2], ids[1]}));
    // The second value is the track that is not wanted. The pack has two, so one is left and the
    // random choice becomes predictable.
    EXPECT_EQ(nobody.Ask<GetRandomLevelFromPack>({"zone1", ids[1]}).level.id, ids[2]);
    EXPECT_EQ(nobody.Ask<GetRandomPublishedLevel>().level.creatorId, anna.userId);
    // This track is in the pack, so it outlives its deletion, and its board must still take a time
    // below.
    EXPECT_TRUE(anna.Ask<DeletePublishedLevel>({ids[1]}).isImmortalized);
    const std::vector<std::string> boards{ids[0], ids[0] + "|US|AK", ids[1]};
    // The boards of each track are sent in an upload of their own, with the national board beside
    // the one it belongs to.
    for (const auto& ofTrack : {std::vector{boards[0], boards[1]}, std::vector{boards[2]}})
        bo.Upload<SetHighscore>({.boardIds = ofTrack, .time = 60}, MakeRun(60, LevelData()).Serialize());
    EXPECT_FALSE(anna.Ask<DeletePublishedLevel>({ids[0]}).isImmortalized);
    const auto ranks = bo.Ask<GetLeaderboardRank>({boards}).ranks;
    // Rank 0 means no place. Both boards of the deleted track have lost the time, the national one
    // included, while the track from the pack keeps it.
    EXPECT_EQ((std::vector{ranks[0].rank, ranks[1].rank, ranks[2].rank}), (std::vector<int64_t>{0, 0, 1}));
    // Of the three slots only that of ids[0] is free again, since the track from the pack still
    // exists.
    EXPECT_EQ(anna.Ask<GetPublishedLevelsFromUser>().usedSlots, 2);

    // Whoever wants a taken name all the same may have it, up to 60 characters.
    std::string name;
    for (int i = 0; i < 60; ++i) name += "é";
    for (const TestClient& client : {anna, bo}) {
        const PublishLevel::Request same{.name = name, .laps = 1, .environment = "Quarry"};
        EXPECT_FALSE(client.Upload<PublishLevel>(same, track).levelId.empty());
    }
    EXPECT_EQ(bo.Ask<PublishLevel>({.name = name + "é", .laps = 1}).status, WRONG_PARAMETERS);
}

TEST_F(ServerTest, TheNewestValueOfAFieldWins) {
    anna.Ask<SetUserData>({{{"Career+zone", "1", true, 1000}, {"Settings+volume", "5", false, 1000}}});
    // 999 is older than the stored 1000, so the value is refused, and its key comes back to tell
    // the device that its copy is out of date.
    const auto late = anna.Ask<SetUserData>({{{"Career+zone", "0", true, 999}}});
    EXPECT_EQ(late.outOfDateKeys, std::vector<std::string>{"Career+zone"});

    // What an offline device uploads late is old by its stamp, but has just arrived.
    const auto updates = anna.Ask<GetUserDataUpdates>({late.serverTime});
    EXPECT_EQ(updates.fields.at("Career+zone").value, "1");
    EXPECT_EQ(updates.fields.at("Career+zone").timestamp, 1000);
    // With a time well after the arrival nothing is new any more.
    EXPECT_TRUE(anna.Ask<GetUserDataUpdates>({late.serverTime + 3'600'000}).fields.empty());

    const std::vector<std::string> keys{"Career+zone", "Settings+volume", "Career+none"};
    // Three keys are asked for and one was never set, which is simply left out and is no error.
    EXPECT_EQ(anna.Ask<GetUserData>({keys}).fields.size(), 2u);
    const auto seenByBo = bo.Ask<GetUserData>({keys, anna.userId}).fields;
    // The third value of a field says whether others may see it. It is false for the volume, so bo
    // gets the zone only, without being told that something was held back.
    EXPECT_EQ(seenByBo.size(), 1u);
    EXPECT_TRUE(seenByBo.contains("Career+zone"));
}

TEST_F(ServerTest, AWalletNeverLosesWhatEitherSideKnows) {
    const auto first = anna.Ask<SynchronizeWallet>(
        {.soft = {200, 0, 0}, .items = {{{1, 0, 0}, "Zone_1"}, {{3, 1, 0}, "bag"}}, .totalItemCount = 2});
    EXPECT_GT(first.modificationDate, 0);

    // Another device, which has spent some and knows one item less.
    const auto other = anna.Ask<SynchronizeWallet>(
        {.soft = {150, 40, 0}, .items = {{{2, 2, 0}, "bag"}}, .totalItemCount = 1});
    EXPECT_EQ(other.soft.earned, 200);
    EXPECT_EQ(other.soft.spent, 40);
    // The device named one item but gets both, as its count of 1 does not match what the server
    // has.
    ASSERT_EQ(other.items.size(), 2u);
    EXPECT_EQ(other.items[1].id, "bag");
    EXPECT_EQ(other.items[1].earned, 3);
    EXPECT_EQ(other.items[1].spent, 2);
    EXPECT_GT(other.modificationDate, first.modificationDate);

    // The device repeats the date and the server run of the last answer, and its count is right,
    // so there is nothing to send and the date does not move.
    const auto same = anna.Ask<SynchronizeWallet>(
        {.modificationDate = other.modificationDate, .totalItemCount = 2, .serverRun = other.serverRun});
    EXPECT_EQ(same.modificationDate, other.modificationDate);
    EXPECT_TRUE(same.items.empty());
}

TEST_F(ServerTest, AsksOnlyForRunsThatABoardWants) {
    struct Case {
        double time;
        bool overwriteSlower, overwriteFaster;
        double best;
    };
    // The flags say which stored times may be replaced. 50 comes without a flag and is ignored
    // although it is faster. 70 may only replace something slower than itself, which 60 is not,
    // while 55 does replace 60. Then 57 may replace the faster 55, but 56 finds 57, which is
    // slower, and leaves it.
    for (const auto& [time, overwriteSlower, overwriteFaster, best] :
         {Case{60, false, false, 60}, Case{50, false, false, 60}, Case{70, true, false, 60},
          Case{55, true, false, 55}, Case{57, false, true, 57}, Case{56, false, true, 57}}) {
        const std::string run = MakeRun(time).Serialize();
        const auto answer = anna.Upload<SetHighscore>({.boardIds = {level, level + "|SE"},
                                                       .time = time,
                                                       .overwriteSlowerScore = overwriteSlower,
                                                       .overwriteFasterScore = overwriteFaster},
                                                      run);
        EXPECT_EQ(answer.bestTime, best) << time;
        // The stored run is this one exactly when its time has become the best, so a time cannot
        // change without its run, nor a run without its time.
        EXPECT_EQ(nobody.Send<GetHighscoreBlob>({level + "|SE", anna.userId}) == run, time == best) << time;
    }
    // A new nation's board takes what the player's other boards do not.
    anna.Upload<SetHighscore>({.boardIds = {level, level + "|NO"}, .time = 80}, MakeRun(80).Serialize());
    const auto ranks = anna.Ask<GetLeaderboardRank>({{level + "|NO", level + "|DK"}}).ranks;
    EXPECT_EQ(ranks[0].rank, 1);
    EXPECT_EQ(ranks[1].rank, 0);
    EXPECT_FLOAT_EQ(nobody.Ask<GetLeaderboard>({level}).highscores.at(0).time, 57);

    // Replaced runs are gone.
    BackEnd::Database database(folder.path / "server.sqlite");
    // Five runs were taken or offered after the first, but two are left: that of 57, which the
    // level and its |SE board share, and that of 80 on the |NO board.
    EXPECT_EQ(database.Find<int>("SELECT count(*) FROM blobs"), 2);

    // Somebody deletes the account from the database.
    Run("DELETE FROM users WHERE id = ?", anna.userId);
    const auto board = nobody.Ask<GetLeaderboard>({level});
    EXPECT_EQ(board.status, SUCCESS);
    // The account's entries have gone with it. A row left behind without its user would have to
    // show up here or make the answer fail.
    EXPECT_TRUE(board.highscores.empty());
}

TEST_F(ServerTest, BoardsGiveOpponentsRanksAndSums) {
    const int64_t now = anna.Ask<GetServerTime>().serverTime;
    const auto events = BackEnd::Calendar::List(now);
    // The calendar depends on the present day, so a fixed event would be over sooner or later.
    // Some event with limited sessions has to be under way now, or the test ends here.
    const auto cup = std::ranges::find_if(events, [&](const RaceEvent& event) {
        return !event.unlimitedSessions && BackEnd::Calendar::IsUnderWay(event, now);
    });
    ASSERT_NE(cup, events.end());
    const std::string name = "event" + std::to_string(cup->id) + "|", overall = name + "overall";
    std::vector<std::string> both{name + cup->tracks[0], name + cup->tracks[1]};
    std::vector<TestClient> riders;
    for (int i = 0; i < 5; ++i) {
        riders.push_back(TestClient(*server).SignIn());
        // Rider i needs 40 + i seconds on both tracks, so the sums are 80, 82, 84, 86 and 88. The
        // overall board only has a sum when there is a time on both.
        for (const size_t track : {0, 1})
            riders[i].Upload<SetHighscore>({.boardIds = {both[track]},
                                            .overallIds = {{overall}},
                                            .overallSumIds = both,
                                            .time = 40. + i},
                                           MakeRun(40. + i, cup->tracks[track]).Serialize());
    }
    // Rider 2 has 42 himself. Each bound takes the slowest time below it that is still free: the
    // first 42 gets 41, the second gets 40 because 41 is taken, and 900 gets 44.
    const auto faster = riders[2].Ask<GetHighscoresByTime>({both[0], {}, {{42, 42, 900}}}).scores;
    ASSERT_EQ(faster.size(), 3u);
    EXPECT_EQ(faster[0].time, 41);
    EXPECT_EQ(faster[1].time, 40);
    EXPECT_EQ(faster[2].time, 44);
    EXPECT_EQ(nobody.Send<GetBlob>({faster[0].blobKey}), MakeRun(41, cup->tracks[0]).Serialize());
    // The other list looks the opposite way: the next time slower than 41 is 42, which belongs to
    // rider 2.
    EXPECT_EQ(nobody.Ask<GetHighscoresByTime>({both[0], {{41}}, {}}).scores.at(0).userId, riders[2].userId);

    const auto around =
        riders[3].Ask<GetLeaderboard>({.boardId = overall, .aroundMyTime = true, .pageSize = 3}).highscores;
    ASSERT_EQ(around.size(), 3u);
    // With three to a page, one neighbour stands on each side of the player, whose own sum is 43 +
    // 43 = 86.
    EXPECT_EQ(around[1].user.userId, riders[3].userId);
    EXPECT_FLOAT_EQ(around[1].time, 86);
    // The same board is asked for twice and has to be answered twice, since the client matches
    // ranks to boards by their position.
    const auto ranks = riders[3].Ask<GetLeaderboardRank>({{overall, overall}}).ranks;
    ASSERT_EQ(ranks.size(), 2u);
    EXPECT_EQ(ranks[1].rank, 4);
    EXPECT_EQ(ranks[1].totalPlayers, 5);
}

TEST_F(ServerTest, KeepsReportsForItsOwner) {
    const ReportEvents::Request events{.run = "a",
                                       .events = {{1, 5, "startup", {"{\n\"action\":\"boot\"}"}}}};
    EXPECT_EQ(nobody.Ask<ReportEvents>(events).status, SUCCESS);
    EXPECT_EQ(anna.Ask<ReportEvents>(events).status, SUCCESS);
    const std::string log = Engine::ReadFile(folder.path / "events.jsonl");
    // The parameter contains a line break. Two reports must still make two lines, or whoever reads
    // the file line by line would find half an event.
    EXPECT_EQ(std::ranges::count(log, '\n'), 2);
    EXPECT_NE(log.find(R"("name":"startup","parameters":{"action":"boot"}})"), std::string::npos);

    EXPECT_EQ(nobody.Upload<ReportBug>({.summary = "<b>Stuck", .fields = {{"Steps", "Ride"}}}, file).status,
              SUCCESS);
    // This client is made from the url alone and so lacks the owner's password.
    EXPECT_EQ(TestClient(server->url()).Exchange("/reports/"), "");
    const std::string list = nobody.Exchange("/reports/");
    // The summary is a stranger's text shown on a page, so its tag must arrive as text and not as
    // markup.
    EXPECT_NE(list.find("<h2>&lt;b>Stuck</h2>"), std::string::npos);
    // The 9 skips "<a href='", so that link points at the first letter of the address, which ends
    // at the next quote.
    const size_t link = list.find("<a href='") + 9;
    EXPECT_EQ(nobody.Exchange("/reports/" + list.substr(link, list.find('\'', link) - link)), file);
    EXPECT_EQ(nobody.Exchange("/reports/../server.sqlite"), "");
    using std::filesystem::perms;
    EXPECT_EQ(status(folder.path / "events.jsonl").permissions(), perms::owner_read | perms::owner_write);
}

// Neither where somebody comes from nor what he says of it makes him the owner of the server.
TEST_F(ServerTest, BelievesNobodyWithoutTheOwnersPassword) {
    EXPECT_EQ(nobody.Ask<LoginGameCenter>({.playerId = "G:1"}).status, SUCCESS);
    TestClient stranger(server->url());
    // The last guess is the real password with one letter more, which a comparison of only the
    // beginning would let through.
    for (const std::string& guess : {std::string(), std::string("guess"), server->ownerPassword() + "x"}) {
        stranger.ownerPassword = guess;
        EXPECT_EQ(stranger.Ask<LoginGameCenter>({.playerId = "G:1"}).status, FAILED) << guess;
    }
    // The answer begins with "HTTP/1.1 ", which is nine characters, so the three after them are
    // the status code.
    const auto statusOf = [&](const std::string& header) {
        return SlowClient(server->url(), "GET /reports/ HTTP/1.1\r\nHost: a\r\n" + header + "\r\n")
            .Read()
            .substr(9, 3);
    };
    EXPECT_EQ(statusOf(""), "401");
    EXPECT_EQ(statusOf("X-Forwarded-For: 127.0.0.1\r\n"), "401");
    EXPECT_EQ(statusOf("Authorization: Basic ?\r\n"), "401");
    // This origin names the same host as the request, so it is treated like no origin and only the
    // password is missing. The next one comes from another site and is turned away with 403.
    EXPECT_EQ(statusOf("Origin: https://a\r\n"), "401");
    EXPECT_EQ(statusOf("Origin: https://evil.example\r\n"), "403");
}

TEST_F(ServerTest, NobodyCanFillItUp) {
    const std::string large = '"' + std::string(3'000'000, 'x') + '"';
    EXPECT_EQ(anna.Ask<SetUserData>({{{"A+a", large, false, 1}}}).status, SUCCESS);
    EXPECT_EQ(anna.Ask<SetUserData>({{{"A+b", large, false, 1}}}).status, SUCCESS);
    // Each value has 3,000,002 bytes with its quotes. Two fit, and a third would bring the account
    // to more than 9 million, which is refused.
    EXPECT_EQ(anna.Ask<SetUserData>({{{"A+c", large, false, 1}}}).status, WRONG_PARAMETERS);
    // Replacing a value with a smaller one must still work when the account is nearly full, or a
    // player could never get out of it.
    EXPECT_EQ(anna.Ask<SetUserData>({{{"A+a", "1", false, 2}}}).status, SUCCESS);
}

// Else whoever asks for much at once makes the server hold all of it.
// Many clients read nothing before they have sent everything.
TEST_F(ServerTest, WhoSendsTooMuchHearsOfIt) {
    const std::string body(BackEnd::HttpServer::largestBody + 1'000'000, 'x');
    const SlowClient client(server->url(), "POST /updateuser HTTP/1.1\r\nHost: a\r\nContent-Length: " +
                                               std::to_string(body.size()) + "\r\n\r\n" + body);
    // The whole body has to go out although the server will not use it. If it closed the
    // connection with unread bytes, the reset could take the 413 with it before the client reads
    // it.
    EXPECT_TRUE(client.isOpen);
    EXPECT_TRUE(client.Read().starts_with("HTTP/1.1 413"));
}

TEST(HttpServerTest, AnAnswerDoesNotWaitForLaterRequests) {
    // Declared before the server, so that it still exists while handlers are waiting on it.
    std::latch end(1);
    const BackEnd::HttpServer server("127.0.0.1", 0, {}, [&](const auto& request) {
        if (request.path == "/first")
            std::this_thread::sleep_for(std::chrono::milliseconds(200));  // the others come in the meantime
        else
            end.wait();
        return BackEnd::HttpServer::Response{.body = "done"};
    });
    const std::string url = server.url();
    // A deque builds the clients in place and leaves them there as it grows. A vector would have
    // to move them, which SlowClient does not allow.
    std::deque<SlowClient> clients;
    for (int i = 0; i < 30; ++i)
        clients.emplace_back(url,
                             "GET /" + std::string(i == 0 ? "first" : "") + " HTTP/1.1\r\nHost: a\r\n\r\n");
    // Read blocks, so it runs in a thread of its own and the wait gets a limit. The other 29
    // requests are held by the latch meanwhile, and the first answer has to come through all the
    // same.
    auto answer = std::async(std::launch::async, [&] { return clients.front().Read(); });
    // EXPECT and not ASSERT, because the latch must be opened in either case: leaving here would
    // keep the handlers waiting forever while the server is being destroyed.
    EXPECT_EQ(answer.wait_for(std::chrono::seconds(20)), std::future_status::ready);
    end.count_down();
    EXPECT_TRUE(answer.get().ends_with("done"));
}

TEST(HttpServerTest, NobodyKeepsAllThreadsBusy) {
    std::latch end(1);
    // The test's own address is given as a proxy, so the header decides who a client is, and a
    // single machine can appear as several.
    const BackEnd::HttpServer server("127.0.0.1", 0, {"127.0.0.1"}, [&](const auto& request) {
        if (request.client == "192.0.2.1") end.wait();
        return BackEnd::HttpServer::Response{.body = "done"};
    });
    const std::string url = server.url();
    const std::string request = "GET / HTTP/1.1\r\nHost: a\r\nX-Forwarded-For: 192.0.2.";
    std::deque<SlowClient> clients;
    // A hundred requests of one client, all of which block in the handler. If each got a thread as
    // long as there are any, the request of the other client would find none.
    for (int i = 0; i < 100; ++i) clients.emplace_back(url, request + "1\r\n\r\n");
    const SlowClient other(url, request + "2\r\n\r\n");
    auto answer = std::async(std::launch::async, [&] { return other.Read(); });
    EXPECT_EQ(answer.wait_for(std::chrono::seconds(20)), std::future_status::ready);
    end.count_down();
}

TEST(HttpServerTest, WhoeverAsksForMoreWithoutReadingItLosesWhatHeAskedForFirst) {
    // 8 << 20 is 8,388,608 bytes, so forty unread answers come to 320 MiB, far more than the
    // connections themselves can take up.
    constexpr size_t size = 8 << 20;
    const BackEnd::HttpServer server("127.0.0.1", 0, {}, [](const auto&) {
        return BackEnd::HttpServer::Response{.body = std::string(size, 'x')};
    });
    const std::string url = server.url();
    std::deque<SlowClient> clients;
    for (int i = 0; i < 40; ++i) clients.emplace_back(url, "GET / HTTP/1.1\r\nHost: a\r\n\r\n");
    // The newest client is served, so room was made for it at the cost of an earlier one.
    EXPECT_FALSE(clients.back().Read().empty());
    size_t read = 0;
    // Reads until the connection ends, which gives 0, or until the full size has come. The first
    // answer must break off before that.
    for (size_t more = 1; more > 0 && read < size; read += more) more = clients.front().Read().size();
    EXPECT_LT(read, size);
}

TEST(HttpServerTest, NobodyLosesWhatAnotherClientOfHisProxyTakesTooMuchOf) {
    constexpr size_t size = 8 << 20;
    const BackEnd::HttpServer server("127.0.0.1", 0, {"127.0.0.1"}, [](const auto&) {
        return BackEnd::HttpServer::Response{.body = std::string(size, 'x')};
    });
    const std::string url = server.url(), request = "GET / HTTP/1.1\r\nHost: a\r\nX-Forwarded-For: 192.0.2.";
    const SlowClient first(url, request + "1\r\n\r\n");
    // Waits for the beginning of the first answer, so that it is already under way when the forty
    // others come.
    size_t read = first.Read().size();
    std::deque<SlowClient> greedy;
    for (int i = 0; i < 40; ++i) greedy.emplace_back(url, request + "2\r\n\r\n");
    EXPECT_FALSE(greedy.back().Read().empty());
    for (size_t more = 1; more > 0 && read < size; read += more) more = first.Read().size();
    // The count includes the header, so reaching the size of the body means that at most the last
    // few bytes were not waited for.
    EXPECT_GE(read, size);
}

TEST_F(ServerTest, ADamagedDatabaseMakesRoomForANewOne) {
    server.reset();
    // First the whole file is rubbish. Then the first 20,000 bytes of the new database are kept,
    // so that it still begins like a proper one and the damage only shows further in.
    for (const size_t kept : {0, 20'000}) {
        std::string bytes = Engine::ReadFile(folder.path / "server.sqlite").substr(0, kept);
        // The server is stopped when the first file is replaced. In the second round it still runs
        // until Restart, which is why the file is replaced as a whole and not written into.
        Engine::ReplaceFile(folder.path / "server.sqlite", bytes + std::string(50'000, 'x'));
        Restart();
        EXPECT_EQ(anna.Ask<GetLevelDrafts>().status, SUCCESS);  // the account is taken over
    }
    const auto isAside = [](const auto& entry) {
        return entry.path().filename().string().starts_with("server broken ");
    };
    // The damaged file is moved aside under another name and not deleted, so that something can
    // still be saved from it.
    EXPECT_GT(std::ranges::count_if(std::filesystem::directory_iterator(folder.path), isAside), 0);
}

TEST_F(ServerTest, GivesPagesAndValuesToEverybody) {
    for (const std::string page : {"terms", "privacy", "help", "support"})
        for (const std::string language : {"", "-sv"})
            EXPECT_NE(nobody.Exchange("/pages/" + page + language + ".html").find("<h1>"), std::string::npos)
                << page << language;
    EXPECT_EQ(nobody.Exchange("/pages/../style.txt"), "");
    const std::string info =
        nobody.Exchange("/api/info?format=best&url=" + TestClient::Escape(server->url() + "videos/racing"));
    // The address in the answer is followed like a client would, so the test also fails if it
    // leads nowhere.
    const auto video = Engine::Json::Read<GetVideoInfo::Response>(info).videos.at(0).url;
    EXPECT_TRUE(nobody.Exchange(video.substr(server->url().size())).starts_with("\x1A\x45\xDF\xA3"));
    // "%2F" is a slash, so the path climbs out of the folder once it is decoded. The check has to
    // come after the decoding.
    EXPECT_EQ(nobody.Exchange("/api/info?url=%2Fvideos%2F..%2Fstyle"), R"({"videos":[]})");
    // The escape breaks off after its percent sign, which must give an empty list and not an
    // error.
    EXPECT_EQ(nobody.Exchange("/api/info?url=%"), R"({"videos":[]})");
    const auto values = nobody.Ask<GetRemoteConfiguration>().values;
    // The number of values shipped, so whoever adds or removes one has to change it here.
    EXPECT_EQ(values.size(), 27u);
    EXPECT_EQ(values.at("career_number_of_players"), "5");
}

TEST_F(ServerTest, AnswersManyClientsAtOnce) {
    std::atomic<int> successes = 0;
    {
        // The threads are joined at the end of this block, so all requests are answered before
        // anything is counted.
        std::vector<std::jthread> clients;
        for (int i = 0; i < 200; ++i)
            clients.emplace_back([&, i] {
                // Every client writes a key of its own, so no value replaces another, and 200
                // fields must be there at the end.
                const SetUserData::Request request{{{"Career+" + std::to_string(i), "1", false, 1}}};
                successes += anna.Ask<SetUserData>(request).status == SUCCESS;
            });
    }
    EXPECT_EQ(successes, 200);
    EXPECT_EQ(anna.Ask<GetUserDataUpdates>().fields.size(), 200u);
}

TEST_F(ServerTest, WaitsForNobodyWhoDawdles) {
    // The head ends with one line break, so it is still unfinished. Half of the clients stop
    // there, the other half finish it and send 5 of the 1,000,000 bytes they promise, so the
    // server waits once for a head and once for a body.
    const std::string begun =
        "POST /getservertime HTTP/1.1\r\nHost: play.example\r\nContent-Length: 1000000\r\n";
    std::deque<SlowClient> clients;
    for (int i = 0; i < 1100; ++i) {
        clients.emplace_back(server->url(), i % 2 == 0 ? begun : begun + "\r\njson=");
        ASSERT_TRUE(clients.back().isOpen) << i;
    }
    // Asked while all 1,100 connections are still open and silent.
    EXPECT_EQ(anna.Ask<GetServerTime>().status, SUCCESS);

    const auto start = std::chrono::steady_clock::now();
    server.reset();
    // A second is meant, and a busy machine takes a little longer. Waiting for them would take minutes.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

// Any page of the web can make a browser send one, so it changes nothing and takes over no account.
TEST_F(ServerTest, AnswersAGetThatChangesNothing) {
    const auto get = [](const TestClient& client, const std::string& path) {
        return client.Exchange(path + "?json=" + TestClient::Escape(client.Envelope("{}")));
    };
    EXPECT_EQ(StatusOf(get(nobody, "getservertime")), SUCCESS);
    // Signing in as a guest would create an account, so it is refused here, though the client has
    // the owner's password.
    EXPECT_EQ(StatusOf(get(nobody, "login/guest")), FAILED);
    TestClient unknown(*server);
    unknown.userId = unknown.password = "new";
    // With the owner's password, a POST would take over this unknown account.
    EXPECT_EQ(StatusOf(get(unknown, "qrux/getleveldrafts")), INVALID_CREDENTIALS);
}

// Whoever could name another address would use up what its network may have.
TEST_F(ServerTest, BelievesTheProxiesThatItKnowsWhereAClientIs) {
    // Written before the restart, which is when it has to be read. The ranges are not sorted, and
    // an empty line ends the file.
    Engine::ReplaceFile(folder.path / "countries.csv",
                        "first,last,country\r\n2a00::,2a00:ffff::,NO\r\n2.16.0.0,2.16.5.255,SE\r\n\r\n");
    const std::string body = "json=" + TestClient::Escape(nobody.Envelope("{}"));
    const auto isIn = [&](std::string_view country, const std::string& names) {
        const SlowClient client(server->url(), "POST /getcountrycode HTTP/1.1\r\nX-Forwarded-For: " + names +
                                                   "\r\nContent-Length: " + std::to_string(body.size()) +
                                                   "\r\n\r\n" + body);
        return client.Read().find("\"countryCode\":\"" + std::string(country) + '"') != std::string::npos;
    };
    Restart();
    // No proxy is known yet, so the header is ignored and the client is where its connection comes
    // from, which no range contains.
    EXPECT_TRUE(isIn("", "2.16.5.255"));
    Restart({"127.0.0.1", "10.0.0.1"});
    // The last entry is the one that the known proxy added. Whatever stands before it may have
    // been written by the client and does not count.
    EXPECT_TRUE(isIn("SE", "8.8.8.8, 2.16.5.255"));
    // The last entry is itself a known proxy, so the one before it is taken.
    EXPECT_TRUE(isIn("SE", "2.16.5.255,10.0.0.1"));
    EXPECT_TRUE(isIn("NO", "2a00:12::7"));
    // The last entry lies just one beyond the end of the range, so this also shows where the range
    // stops.
    EXPECT_TRUE(isIn("", "2.16.5.255, 2.16.6.0"));
    // An entry that cannot be read gives no country. Going on to the one before it would believe
    // the client after all.
    EXPECT_TRUE(isIn("", "2.16.5.255, no address"));
}

}  // namespace
