/*
 * Sends requests to the server's operations as several clients and checks answers, refusals and
 * what is stored. The fixture first builds a small world through the same operations: Anna's name,
 * records, wallet, run, draft and published track, a match with Dora, one with a bot, and a
 * tournament. It keeps the ids of these in a map, from which the first test fills a table of raw
 * JSON requests that four clients send in turn. The other tests use typed requests and follow
 * ratings, wallets shared by two devices, and attempts that are sent twice.
 */
#include "engine/core/Files.h"
#include "engine/data/JsonText.h"
#include "engine/data/OrderedMap.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Community.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/PlayerData.h"
#include "game/backend/api/Tournament.h"
#include "game/backend/api/Tracks.h"
#include "game/backend/api/Versus.h"
#include "game/levels/LevelDataFormat.h"
#include "server/Calendar.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/Riders.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <array>
#include <set>
#include <sstream>

#include <gtest/gtest.h>

using namespace ZarvoNet::API;
using namespace ZarvoNet::API::Qrux;
using namespace ZarvoNet::API::Qrux::Versus;

namespace {

// One raw request with what is expected of it. The same request goes out once for each of the four
// signs in whom, so a case that changes something does so up to four times.
struct Case {
    // Compared with the paths that the server lists, so it has to be spelled exactly as there.
    std::string_view path;
    std::string data;  ///< with the names that stand in `things`
    /// Who gets an answer, not a refusal: nobody, a stranger, the owner of the things, a moderator.
    std::string_view whom;
    std::string_view keys;  ///< of the answer; "file" for one that is no JSON
    // Each has a name and its content. The cases that send a file also say "uploaded":true in
    // their data.
    std::vector<ZarvoNet::ZNFile> files = {};
};

// GoogleTest builds this anew for each test, so no test sees what another has stored, and each may
// change the things as it likes.
class OperationsTest : public testing::Test {
protected:
    OperationsTest() {
        // A fixed date keeps the choice of events under way from depending on the day on which the
        // tests run. It is set before the first request of the constructor.
        operations.clock.DriveByHand(Engine::DateTime::FromDate(2026, 5, 6));
        BackEnd::Riders::Invite(storage);
        // This client has signed in like the others. What makes it a moderator is this column,
        // written past the operations.
        storage.Change([&](BackEnd::Database& database) {
            database.Run("UPDATE users SET authentication = 1 WHERE id = ?", moderator.userId);
        });
        anna.Ask<UpdateUser>({"Anna"});
        // The third value says whether the entry is public. The diary is not, and its text is the
        // word that the table test looks for in the answers to everyone but Anna.
        anna.Ask<SetUserData>({{{"Diary+text", "\"hidden\"", false, 1}, {"Career+zone", "1", true, 1}}});
        anna.Ask<SynchronizeWallet>({.soft = {50, 0, 0}, .items = {{{1, 0, 0}, "bag"}}, .totalItemCount = 1});
        // The score has to be there before the next request, because at(0) throws on an empty list
        // and the key of the stored run comes from that answer.
        anna.Upload<SetHighscore>({.boardIds = {track}, .time = 60}, run);
        const auto scores = nobody.Ask<GetHighscoresByTime>({track, {}, {{60.1}}}).scores;
        // This replaces the whole map, so the matches, the tournament and the event, which add
        // their own entries, have to follow it.
        things = {
            {"$anna", anna.userId},
            {"$track", track},
            {"$run", scores.at(0).blobKey},
            {"$draft",
             anna.Upload<UploadLevelDraft>({.name = "Dunes", .environment = "quarry"}, level).draftId},
            {"$level", anna.Upload<PublishLevel>({.name = "Dunes", .laps = 1, .environment = "quarry"}, level)
                           .levelId}};
        BeginMatches();
        BeginTournament();
        const int64_t now = nobody.Ask<GetServerTime>().serverTime;
        // Should several events be under way, the last one listed stays, as each writes to the
        // same name.
        for (const RaceEvent& event : BackEnd::Calendar::List(now))
            if (BackEnd::Calendar::IsUnderWay(event, now)) things["$event"] = std::to_string(event.id);
    }

    // Starts one match between Anna and Dora and one between Anna and a bot, and notes the ids of
    // both sides. The bot has to be found first, since its id is needed to start the match with
    // it.
    void BeginMatches() {
        const auto match = BeginMatch(anna, dora);
        const auto bot = anna.Ask<MatchmakeBotChallenge>();
        things["$dora"] = dora.userId;
        things["$match"] = match.challenge->id;
        // The match names its own track, which is known only now, so its run cannot be made along
        // with the one that the other cases upload.
        runOfMatch = MakeRun(60, match.challenge->levelId).Serialize();
        things["$other"] = match.opponentChallenge->id;
        things["$botMatch"] = anna.Ask<StartBotChallenge>({bot.botId, 120}).challenge->id;
        things["$bot"] = std::to_string(bot.botId);
    }

    // The order counts: both players sign up, then the moderator launches, and only then does
    // Anna's question bring the id of a game. Launching is left to the moderator because the
    // others are refused it, as the table below expects.
    void BeginTournament() {
        for (const TestClient* player : {&anna, &dora})
            player->Ask<Tournament::SignUp>({.tournamentId = "cup"});
        moderator.Ask<Tournament::DebugLaunch>();
        things["$game"] = anna.Ask<Tournament::AreWeThereYet>().gameId;
    }

    // Puts the values in place of their names, going through the map from the longer names to the
    // shorter. Were "$bot" replaced first, with an id of 7, "$botMatch" would become "7Match".
    // Each search starts again at the front of the text, so the loop ends only if no value
    // contains its own name.
    std::string Fill(std::string text) const {
        for (const auto& [name, value] : things)
            for (size_t at = 0; (at = text.find(name)) != text.npos;) text.replace(at, name.size(), value);
        return text;
    }

    // All that the database holds of a player, by table.
    std::map<std::string, std::string> DataOf(const std::string& userId) {
        // Asks the database itself which tables have a column that names a player, so a new table
        // with a userId or creatorId is covered without a change here. In the users table it is
        // the id that counts. A table with both columns comes up twice, and the rows found through
        // either are added to the same text.
        return storage.Read([&](BackEnd::Database& database) {
            std::map<std::string, std::string> all;
            for (const auto& [table, owner] : database.Select<std::string, std::string>(
                     "SELECT tables.name, columns.name FROM sqlite_schema AS tables, "
                     "pragma_table_info(tables.name) AS columns WHERE columns.name IN ('userId', "
                     "'creatorId') "
                     "OR (tables.name = 'users' AND columns.name = 'id')")) {
                // Builds one SQL expression that joins all columns of a row into a text, such as
                // '' || quote(id) || quote(name). Without quote a single NULL would make the whole
                // joined text NULL; with it, NULL becomes a word like the other values, and the
                // number 1 differs from the text '1'.
                std::string values = "''";
                for (const auto& column :
                     database.Select<std::string>("SELECT name FROM pragma_table_info(?)", table))
                    values += " || quote(" + column + ")";
                // The table gets its entry with its first row. One that holds nothing of the
                // player is therefore absent from the map, which the check for leftovers relies
                // on.
                for (const auto& row : database.Select<std::string>(
                         "SELECT " + values + " FROM " + table + " WHERE " + owner + " = ?", userId))
                    all[table] += row + "\n";
            }
            return all;
        });
    }

    // Checks an answer that was not a refusal. Only the presence of the keys matters, not their
    // values, and further keys in the answer do no harm.
    static void ExpectKeys(const std::string& answer, const Case& operation) {
        // A file cannot be checked by keys, so it only has to be of some length and not begin like
        // a JSON object.
        if (operation.keys == "file") {
            EXPECT_GT(answer.size(), 100u) << operation.path;
            EXPECT_FALSE(answer.starts_with('{')) << operation.path;
            return;
        }
        const auto fields = Engine::Json::Read<Engine::OrderedMap<std::string, Engine::JsonText>>(answer);
        // The first two belong to each JSON answer, so a case with empty keys still checks them.
        // For "levels cursor" four keys are looked up: serverTime, result, levels and cursor.
        std::istringstream keys("serverTime result " + std::string(operation.keys));
        for (std::string key; keys >> key;)
            EXPECT_TRUE(fields.contains(key)) << operation.path << ": " << key;
    }

    // Members are built in the order in which they stand here and destroyed in reverse. The
    // storage needs the folder, the operations need the storage, and the clients need the
    // operations, so their order must stay.
    const TemporaryFolder folder;
    BackEnd::Storage storage{folder.path / "server.sqlite"};
    BackEnd::Operations operations{storage, folder.path};
    // This one never signs in and stands for a caller without an account.
    const TestClient nobody{operations};
    const TestClient stranger = TestClient(operations).SignIn(), anna = TestClient(operations).SignIn(),
                     dora = TestClient(operations).SignIn(), moderator = TestClient(operations).SignIn();
    // The first track of the game's own, whose board holds Anna's time of 60.
    const std::string track = BackEnd::GameData::Levels().front();
    const std::string level = LevelDataFormat::Write(LevelData()), run = MakeRun(60).Serialize();
    std::string runOfMatch;
    /// Longer names come before those that they begin with.
    std::map<std::string, std::string, std::greater<>> things;
};

}  // namespace

// What belongs to Anna is changed by her alone, and nobody else reads what is hidden.
TEST_F(OperationsTest, EachAnswersThoseWhoMayAsk) {
    const std::string picture = Engine::ReadFile(BackEnd::GameData::File("Riders/1.png"));
    // Pieces of JSON that several cases share. This one and the next have no braces of their own,
    // and ladder lacks the closing one, so that each case can add its own fields before it ends
    // the object.
    const std::string page = R"("pageSize":25,"cursor":null)";
    const std::string described =
        R"("name":"Dunes","laps":1,"environment":"quarry","environmentVariation":"default","uploaded":true)";
    const std::string match = R"({"challengeId":"$match","opponentChallengeId":"$other"})";
    const std::string board = R"({"boardId":"$track","aroundMyTime":true,"myTime":60,"pageSize":25})";
    const std::string ladder = R"({"levelId":"$track","tier":1,"bikeLevel":3,"skill":5,"settings":"",)";
    // The order of the lines matters, since all of them work on the same database. What uses the
    // draft, the published track or a match stands before the line that deletes it, and the
    // deletion of all game data comes last. In whom, "--+-" means that Anna alone is answered,
    // "-+++" everyone who has signed in, and "-+-+" all of those but the owner, who may not rate
    // her own track.
    const Case cases[] = {
        // Accounts
        {"login/guest", R"({"timeZone":"GMT+2"})", "++++", "userId password name username authentication"},
        {"login/googleplay", R"({"playerId":"G","name":"N","timeZone":"GMT+2"})", "++++", "userId password"},
        {"login/gamecenter", R"({"playerId":"G","name":"N","timeZone":"GMT+2"})", "++++", "userId password"},
        {"login/facebook", R"({"appFacebookId":"F","timeZone":"GMT+2"})", "++++", "userId password"},
        {"login/apple", R"({"appleId":"A","email":"","timeZone":"GMT+2"})", "++++", "userId password"},
        {"login/twitter", R"({"accessToken":"","accessTokenSecret":"","twitterId":"T"})", "----", ""},
        {"isconnected", R"({"googlePlayId":"G"})", "++++", "userId userName"},
        {"isusernameavailable", R"({"username":"Zoe","loginMethod":null})", "++++", "available"},
        {"updateuser", R"({"username":"Anna"})", "--+-", ""},
        {"getusernamesuggestion", "{}", "++++", "username"},
        {"qrux/getuser", R"({"userId":"$anna"})", "++++", "user"},
        {"getcountrycode", "{}", "++++", "publicIpAddress countryCode"},
        {"getservertime", "{}", "++++", ""},
        {"getblob", R"({"blobKey":"$run"})", "++++", "file"},
        {"uploaduseravatar", R"({"uploaded":true})", "-+++", "uploadUrl", {{"blob", picture}}},
        {"getuseravatar", R"({"userId":"$anna"})", "++++", "hasChosenAvatar imageUrl"},
        {"uploaduseravatar", R"({"clearAvatar":true,"uploaded":false})", "-+++", "uploadUrl"},
        {"createfeedevent", R"({"channel":"news","message":"A new zone"})", "---+", ""},
        {"getfeed", R"({"dateFrom":0,"count":50,"cursor":null})", "++++", "events"},
        // Tracks
        {"qrux/getleveldrafts", "{}", "-+++", "drafts"},
        {"qrux/uploadleveldraft",
         R"({"draftId":"$draft","name":"Dunes","environment":"quarry","targetBikeTier":1,"uploaded":true})",
         "--+-",
         "uploadUrl draftId",
         {{"draft", level}}},
        {"qrux/downloadleveldraft", R"({"draftId":"$draft"})", "--+-", "file"},
        {"qrux/deleteleveldraft", R"({"draftId":"$draft"})", "--++", ""},
        {"qrux/publishlevel", "{" + described + "}", "-+++", "uploadUrl levelId", {{"level", level}}},
        {"qrux/updatepublishedlevel",
         "{" + described + R"(,"customLevelId":"$level"})",
         "--+-",
         "uploadUrl levelId",
         {{"level", level}}},
        {"qrux/getispublishedlevelnameavailable", R"({"levelName":"Dunes"})", "-+++", "available"},
        {"qrux/getpublishedlevels", R"({"order":"RatingDesc",)" + page + "}", "++++", "levels cursor"},
        {"qrux/getpublishedlevelsfromuser", R"({"userId":"$anna","order":"None",)" + page + "}", "-+++",
         "levels usedSlots maxSlots cursor"},
        {"qrux/getpublishedlevelsfromids", R"({"levelIds":["$level","x"]})", "++++", "levels missingLevels"},
        {"qrux/getrandompublishedlevel", "{}", "++++", "level"},
        {"qrux/downloadlevel", R"({"levelId":"$level"})", "++++", "file"},
        {"qrux/markfavoritelevel", R"({"levelId":"$level","isFavorite":true})", "-+++", ""},
        {"qrux/updatelevelprogress", R"({"levelId":"$level","progress":null,"attemptsSinceLastUpdate":0})",
         "-+++", ""},
        {"qrux/addfeaturedlevel", R"({"category":"general","levelId":"$track"})", "---+", ""},
        {"qrux/getunratedpublishedlevels", R"({"order":"None",)" + page + "}", "-+++", "levels cursor"},
        {"qrux/getfeaturedlevels", R"({"category":"general",)" + page + "}", "++++", "levels cursor"},
        {"qrux/getfavoritelevels", "{" + page + "}", "-+++", "levelIds cursor"},
        {"qrux/ratelevel", R"({"levelId":"$level","like":true})", "-+-+", ""},
        {"qrux/getbuilders", "{" + page + "}", "++++", "builders cursor"},
        {"listlevels", R"({"filter":"","usedBy":true})", "++++", "levels"},
        {"qrux/getlevelpack", R"({"packId":"zone1"})", "++++", "levelIds"},
        {"qrux/getrandomlevelfrompack", R"({"packId":"zone1","lastTrackId":""})", "++++", "level"},
        {"qrux/updatelevelpack", R"({"packId":"new","levelIds":["$track"]})", "---+", "message levelIds"},
        // Boards
        {"qrux/sethighscore",
         R"({"boardIds":["$track"],"time":60,"overwriteSlowerScore":true,"uploaded":true})",
         "-+++",
         "uploadUrl bestTime",
         {{"blob", run}}},
        {"qrux/gethighscoreblob", R"({"boardId":"$track","userId":"$anna"})", "++++", "file"},
        {"qrux/gethighscoresbytime", R"({"boardId":"$track","slowerThanTimes":[1]})", "++++", "scores"},
        {"qrux/getleaderboard", board, "++++", "highscores topCursor bottomCursor"},
        {"qrux/getfollowingleaderboard", board, "-+++", "highscores topCursor bottomCursor"},
        {"qrux/getleaderboardrank", R"({"boardIds":["$track"],"scores":null})", "-+++", "ranks"},
        // Versus
        {"qrux/versus/matchmakechallenge", R"({"requestCount":1,"initialRequestTime":0,"version":2})", "-+++",
         "opponentUserId levelId matchmakingTimedOut opponentTrophyCount"},
        {"qrux/versus/matchmakebotchallenge", R"({"serverTime":0,"result":"INVALID_RESPONSE","version":2})",
         "-+++", "opponentUserId levelId botId opponentTrophyCount"},
        {"qrux/versus/startchallenge", R"({"opponentUserId":"$dora","version":2})", "-+++",
         "challenge opponentChallenge canceled"},
        {"qrux/versus/startbotchallenge", R"({"botId":$bot,"challengeSeconds":120,"version":2})", "-+++",
         "challenge botChallenge canceled"},
        {"qrux/versus/updatechallenge",
         R"({"challengeId":"$match","time":60,"distance":100,"uploaded":true})",
         "--+-",
         "uploadUrl improvedScore",
         {{"blob", runOfMatch}}},
        {"qrux/versus/pollchallenge", R"({"challengeId":"$match"})", "-+++", "challenge"},
        {"qrux/versus/getchallenges", R"({"slots":[0,1]})", "-+++", "challenges"},
        {"qrux/versus/finishchallenge", match, "--+-",
         "myChallenge opponentChallenge raceCount secondsToFinishLastRace timeoutDate"},
        {"qrux/versus/finishbotchallenge", R"({"challengeId":"$botMatch","botId":$bot})", "--+-",
         "myChallenge opponentChallenge myTierBeforeChallenge raceCount"},
        {"qrux/versus/finishonboardingchallenge", R"({"raceIndex":0,"result":-1})", "-+++",
         "myChallenge opponentChallenge raceCount debugForceOnboarding"},
        {"qrux/versus/cancelchallenge", "{}", "-+++", ""},
        {"qrux/versus/deletechallenge", match, "-+++", "isDeleted"},
        {"qrux/versus/deletebotchallenge", R"({"challengeId":"$botMatch"})", "-+++", "isDeleted"},
        {"qrux/versus/gettrophies", "{}", "-+++", "trophyCount tierTrophiesFloor"},
        {"qrux/versus/getversusleaderboard", R"({"tier":1,"trophies":-1,"userId":""})", "++++",
         "scores topCursor bottomCursor"},
        {"qrux/versus/addtrophies", R"({"trophyAmount":5})", "---+", "message"},
        // Events, ladder, tournaments
        {"qrux/events/getraceevents", R"({"live":"Release"})", "++++", "raceEvents"},
        {"qrux/events/enterraceevent", R"({"eventId":$event,"live":"Release"})", "-+++", "userStats"},
        {"qrux/events/starteventrace", R"({"eventId":$event,"trackIndex":0})", "-+++",
         "userStats canStartRace"},
        {"qrux/ladder/uploadreplay",
         ladder + R"("finishTime":60,"uploaded":true})",
         "-+++",
         "uploadUrl",
         {{"blob", run}}},
        {"qrux/ladder/matchmakereplays", ladder + R"("easyMode":true,"percentile":0.5,"numReplays":2})",
         "-+++", "replayIds blobKeys"},
        {"qrux/tournament/reportresults",
         R"({"gameId":"$game","results":[{"userId":"$anna","time":50,"distance":9,"calculateRating":true}]})",
         "--+-", "playerRatings"},
        {"qrux/tournament/signup", R"({"tournamentId":"cup","memberIds":[],"userId":"$anna"})", "--++", ""},
        {"qrux/tournament/arewethereyet", "{}", "-+++", "status gameId levelId players playersInQueue"},
        {"qrux/tournament/getrating", "{}", "-+++", "rank pips maxPips"},
        {"qrux/tournament/leave", "{}", "-+++", ""},
        {"qrux/tournament/debuglaunch", "{}", "---+", ""},
        // Records
        {"qrux/setuserdata", R"({"fields":[{"id":"Career+zone","value":"2","isPublic":true,"timestamp":2}]})",
         "-+++", "outOfDateKeys"},
        {"qrux/getuserdataupdates", R"({"timestamp":0})", "-+++", "fields"},
        {"qrux/getuserdata", R"({"keys":["Diary+text","Career+zone"],"userId":"$anna"})", "++++", "fields"},
        {"qrux/synchronizewallet",
         R"({"soft":{"earned":9,"spent":0,"bought":0},"items":[],"walletVersion":1})", "-+++",
         "soft hard rockets items itemsCursor modificationDate"},
        {"qrux/getbikeunlockdates", "{}", "++++", "bikeUnlockDates"},
        {"qrux/getremoteconfiguration", "{}", "++++", "values"},
        {"qrux/reportevents", R"({"run":"R","events":[]})", "++++", ""},
        {"qrux/reportbug",
         R"({"summary":"Stuck","fields":{},"uploaded":true})",
         "++++",
         "uploadUrl",
         {{"log.txt", "Hello"}}},
        {"qrux/deletepublishedlevel", R"({"levelId":"$level"})", "--++", "isImmortalized"},
        {"qrux/deletewallet", "{}", "-+++", ""},
        {"qrux/deleteallgamedata", "{}", "-+++", ""},
    };
    // An operation without a line fails here, so a new one cannot be added without saying who may
    // use it. More than one line is fine: uploaduseravatar has one that sends a picture and one
    // that clears it.
    for (const std::string_view path : operations.paths())
        EXPECT_GT(std::ranges::count(cases, path, &Case::path), 0)
            << path << " lacks a line above that says who gets an answer";
    // They stand in the order of the signs in whom, which is read with the same index. Dora is not
    // among them; she only takes part as Anna's opponent.
    const std::array clients{&nobody, &stranger, &anna, &moderator};
    for (const Case& operation : cases) {
        // Taken anew for each case, because Anna's own requests in the cases before may have
        // changed her data.
        const auto before = DataOf(anna.userId);
        for (size_t i = 0; i < clients.size(); ++i) {
            const std::string answer =
                clients[i]->Send(operation.path, Fill(operation.data), operation.files);
            // Even the moderator must not see the diary. The text is searched as a whole, so it
            // does not matter in which field it would appear.
            EXPECT_TRUE(clients[i] == &anna || answer.find("hidden") == answer.npos) << operation.path;
            // Compared only after the stranger's turn. As the copy was made before the turn of the
            // client without an account, this one comparison covers both. Anna and the moderator
            // come later and may change her data.
            EXPECT_TRUE(i != 1 || DataOf(anna.userId) == before) << operation.path;
            // Looked for in the plain text rather than in parsed fields, because an answer may
            // also be a file.
            const bool isRefused = answer.find("\"errorMessage\"") != answer.npos;
            EXPECT_EQ(isRefused ? '-' : '+', operation.whom[i])
                << operation.path << " " << i << ": " << answer;
            if (!isRefused) ExpectKeys(answer, operation);
        }
    }
    // The last of them has deleted what Anna had, but for her account, what tells her devices of it, and what
    // others have seen.
    const std::set<std::string> kept{"users",        "passwords",  "fields", "wallets",
                                     "deeds",        "challenges", "blobs",  "tournamentResults",
                                     "eventSessions"};
    // The list says what may remain, not what must: a table on it may just as well be empty, while
    // any other table with a row of Anna's fails.
    for (const auto& [table, rows] : DataOf(anna.userId))
        EXPECT_TRUE(kept.contains(table)) << "DeleteAllGameData leaves something in " << table;
}

// Follows a published track from its ratings, through its place in the lists, to a change of its
// shape that empties its board.
TEST_F(OperationsTest, TracksAreRatedByOthersAndChangedByTheirBuilder) {
    const std::string id = things["$level"];
    const PublishLevel::Request plain{.name = "Plain", .laps = 1, .environment = "quarry"};
    // A second track by another builder, which nobody rates, gives the lists below something to
    // order and to leave out.
    const std::string other = stranger.Upload<PublishLevel>(plain, level).levelId;
    // Each of the three rates twice, and the later rating replaces the earlier. Dora ends with a
    // dislike, the stranger and the moderator with a like. That makes 3 votes and not 6, of which
    // 2 are likes, hence the ratio of 2 / 3.
    for (const TestClient* player : {&stranger, &dora, &moderator})
        for (const bool likes : {player == &dora, player != &dora}) player->Ask<RateLevel>({id, likes});
    const auto rated = dora.Ask<GetPublishedLevelsFromIds>({{id}}).levels.at(id);
    EXPECT_FLOAT_EQ(rated.ratingRatio, 2.f / 3);
    EXPECT_EQ(rated.ratingVotes, 3);
    EXPECT_EQ(rated.isLiked, false);
    const auto order = PublishedLevel::Order::RatingDesc;
    EXPECT_EQ(nobody.Ask<GetPublishedLevels>({.order = order}).levels.at(0).id, id);
    // Dora has rated Anna's track, so the first one left for her is the stranger's.
    EXPECT_EQ(dora.Ask<GetUnratedPublishedLevels>().levels.at(0).id, other);
    // There are two builders, so a page of one must come with a cursor for the rest.
    const auto builder = nobody.Ask<GetBuilders>({.pageSize = 1});
    EXPECT_EQ(builder.builders.at(0).userId, anna.userId);
    EXPECT_EQ(builder.builders.at(0).rating, 2);
    EXPECT_TRUE(builder.cursor);

    // The run is made for the same default level data that was published, and it gives the board
    // the one score that the loop below watches.
    dora.Upload<SetHighscore>({.boardIds = {id}, .time = 60}, MakeRun(60, LevelData()).Serialize());
    const UpdatePublishedLevel::Request change{
        .name = "Hills", .laps = 1, .environment = "quarry", .customLevelId = id};
    LevelData longer;
    longer.trackData.laps = 7;
    // The first pass sends the same track under a new name, and the score stays. The second sends
    // one with 7 laps, on which the old run proves nothing, and the board must be empty. The id
    // stays the same both times.
    for (const bool isLonger : {false, true}) {
        const std::string file = isLonger ? LevelDataFormat::Write(longer) : level;
        EXPECT_EQ(anna.Upload<UpdatePublishedLevel>(change, file).levelId, id);
        EXPECT_EQ(nobody.Ask<GetLeaderboard>({id}).highscores.size(), isLonger ? 0u : 1u);
    }
    // The track itself tells its laps, whatever the request says.
    EXPECT_EQ(nobody.Ask<GetPublishedLevelsFromIds>({{id}}).levels.at(id).laps, 7);
    EXPECT_EQ(nobody.Ask<GetPublishedLevelsFromIds>({{id}}).levels.at(id).name, "Hills");
}

// Clocks are set back, and much happens in one moment.
TEST_F(OperationsTest, BothDevicesHearOfEachDeedOfOneMoment) {
    // Two devices of one player. The old entry in doneOnce goes out with the first request of this
    // device only, as the request is made anew after each answer.
    SynchronizeWallet::Request one{.doneOnce = {"long ago"}}, other;
    std::set<std::string> heard;
    // Plays a device that keeps from each answer only the date and the run of the server and sends
    // them back the next time. Overwriting the request also drops the deeds already sent. What is
    // heard is gathered for the second device alone, told apart by its address.
    const auto synchronise = [&](SynchronizeWallet::Request& device) {
        const auto answer = stranger.Ask<SynchronizeWallet>(device);
        device = {.modificationDate = answer.modificationDate, .serverRun = answer.serverRun};
        if (&device == &other) heard.insert(answer.doneOnce.begin(), answer.doneOnce.end());
    };
    // The second device asks before anything has happened, so it holds a date from the server that
    // is no older than the deeds to come. Nothing moves the clock between the rounds, so a
    // comparison of dates alone could miss them.
    synchronise(other);
    for (const char* deed : {"first", "second", "third"}) {
        one.deeds = {{.name = deed}};
        synchronise(one);
        synchronise(other);
    }
    // A set is enough here: hearing of a deed twice is allowed, missing one is not.
    EXPECT_EQ(heard, (std::set<std::string>{"long ago", "first", "second", "third"}));
}

// Games of the first version hear what the server has counted since its start, but not since when that is.
TEST_F(OperationsTest, AnUpdateOfTheGameLeavesThePlayerHisMoney) {
    using Currency = SynchronizeWallet::Currency;
    // Both players reach this sum: 200 + 54'321 by earning, and 114'521 - 60'000 by spending.
    constexpr int64_t money = 54'521;
    for (const auto& [before, deed] : {std::pair(Currency{.earned = 200}, Currency{.earned = 54'321}),
                                       std::pair(Currency{.earned = 114'521}, Currency{.spent = 60'000})}) {
        const TestClient player = TestClient(operations).SignIn();
        const auto old = player.Ask<SynchronizeWallet>(
            {.soft = before, .walletVersion = 1, .deeds = {{.name = "run-old", .soft = deed}}});
        EXPECT_EQ(old.soft.amount(), money);
        // Stands for another device that earns 10 in the meantime, which the first one has not
        // heard of.
        player.Ask<SynchronizeWallet>({.deeds = {{.name = "run-other", .soft = {.earned = 10}}}});
        // The updated game sends back the sum it was told. The server must know this as money
        // already counted: added again, it would give 109'042 and more, while 54'531 is right.
        const auto updated =
            player.Ask<SynchronizeWallet>({.soft = old.soft, .modificationDate = old.modificationDate});
        EXPECT_EQ(updated.soft.amount(), money + 10);
        EXPECT_FALSE(updated.hasLostData);
    }
}

// What it lacks besides is on this device or on that one.
TEST_F(OperationsTest, TellsEachDeviceOnceThatItHasLostData) {
    const int64_t now = nobody.Ask<GetServerTime>().serverTime;
    // Two devices with different dates, neither of them given out by this server, which has no
    // wallet of the stranger's yet. The second has to be told although the first has been told
    // already.
    for (const int64_t lastChange : {now - 1000, now - 2000}) {
        const SynchronizeWallet::Request before{.soft = {9, 0, 0}, .modificationDate = lastChange};
        const auto answer = stranger.Ask<SynchronizeWallet>(before);
        EXPECT_TRUE(answer.hasLostData) << "or the answer may have been lost";
        // The same request again must get the same warning, since the server cannot know whether
        // its answer arrived.
        EXPECT_TRUE(stranger.Ask<SynchronizeWallet>(before).hasLostData);
        // Sending the date from the answer shows that it has arrived, and from then on the device
        // is not warned again.
        EXPECT_FALSE(
            stranger
                .Ask<SynchronizeWallet>({.soft = answer.soft, .modificationDate = answer.modificationDate})
                .hasLostData);
    }
}

// Each device has a counter of its own.
TEST_F(OperationsTest, AttemptsThatAreSentAgainCountOnce) {
    // Sends what the device believes to be new along with its count of all attempts so far. The
    // latter lets the server see what it has counted already.
    const auto send = [&](const char* device, int64_t claimed, int64_t all) {
        dora.Ask<UpdateLevelProgress>(
            {.levelId = track, .attemptsSinceLastUpdate = claimed, .counter = device, .allAttempts = all});
    };
    // Both devices start with 3, which makes 6, though the numbers are the same: they must not be
    // taken for one message sent twice.
    for (const char* device : {"one", "other"}) send(device, 3, 3);
    // Of the 5 claimed, 3 have been counted, so only 2 are added and the sum is 8.
    send("one", 5, 5);  // the answer was lost, and he has ridden on
    send("one", 1, 6);
    // The last message raised the first device from 5 to 6, so the result is 6 + 3 = 9. Adding up
    // the claims would give 3 + 3 + 5 + 1 = 12.
    EXPECT_EQ(dora.Ask<GetPublishedLevelsFromIds>({{track}}).levels.at(track).playerAttempts, 9);
}
