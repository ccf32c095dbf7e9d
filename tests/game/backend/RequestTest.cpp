/*
 * Sends API requests through the game's own request code to a small web server and checks both
 * ends: the parameters that arrive, and the value or RequestFailure with which the promise
 * settles. A test sets the answer first, sends, and then calls Settle, which runs application
 * frames until the outcome is there. The server address and the credential lie in the
 * GlobalSettings service, which tests and request code share. The last test replaces the small
 * server with the real back end to check a whole round trip.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "game/backend/CountryDetector.h"
#include "game/backend/GetRequest.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/Telephony.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/foundation/TimeUtil.h"
#include "server/GameData.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"
#include "tests/server/TestClient.h"

#include <gtest/gtest.h>

using namespace ZarvoNet;
using Engine::Promise;
using Quorvex::Net::ResponseStatus;

namespace {

class RequestTest : public testing::Test {
protected:
    // The body runs after the members are built, so the application exists before its service is
    // filled and the server already has an address.
    RequestTest() { Engine::Service<GlobalSettings>().serverUrl = server.address(); }

    // Runs frames until the promise is settled, or as many as an answer of this machine may take.
    template <class T>
    const Promise<T>& Settle(const Promise<T>& promise) {
        // A promise that does not settle within 200 frames is returned still pending, which the
        // tests of silenced requests rely on. The result refers to the argument, so a caller that
        // passes a temporary must copy it in the same statement, as those with const auto do.
        for (int i = 0; promise.isPending() && i < 200; ++i) application.RunFrame();
        return promise;
    }
    template <class T>
    RequestFailure FailureOf(const Promise<T>& promise) {
        // A promise that is resolved or still pending has no failure to read, so it yields a
        // default RequestFailure.
        return Settle(promise).isRejected() ? *promise.failure().template As<RequestFailure>()
                                            : RequestFailure();
    }
    // What the server was sent last.
    RequestParameters LastParameters() const {
        return Engine::Json::Read<RequestParameters>(server.requests().back().fields.at("json"));
    }

    std::string answer = R"({"serverTime":1700000000000,"result":1})";  // to everything
    Engine::Application application;
    Engine::Component& listener = Engine::SceneObject::Create("listener").Add<Engine::Component>();
    // The handler reads the answer anew at each request, so a test can change it between two
    // requests. As the last member the server is destroyed first, before the answer that its
    // handler refers to.
    const WebServer server{[this](const auto&) { return WebServer::Answer{answer}; }};
};

}  // namespace

TEST_F(RequestTest, CarriesTheAccountAndSetsTheClock) {
    answer = R"({"serverTime":1700000000000,"result":1,"user":{"userId":"a","username":"Åsa"},"new":[{}]})";
    const auto user = Settle(API::Qrux::GetUser::SendRequest(listener, {.userId = "a"}));
    EXPECT_EQ(user.value().user.username, "Åsa");
    EXPECT_EQ(Utils::TimeUtil::ToServerMillis(Utils::TimeUtil::serverTimeSample()), 1700000000000);
    EXPECT_EQ(server.requests().back().path, "/qrux/getuser");
    // The outer userId and password come from the credential and are null without one, while the
    // userId within data is the argument of the request. The whole text is compared, so a change
    // in the order of the fields shows here too.
    EXPECT_EQ(server.requests().back().fields.at("json"),
              R"({"version":"0.7","game":"qrux-release","gameVersion":"0.5.1059","platform":"android",)"
              R"("userId":null,"password":null,"data":{"userId":"a"}})");

    Engine::Service<GlobalSettings>().credential = Credential{.userId = "me", .password = "secret"};
    Settle(API::GetServerTime::SendRequest(listener));
    EXPECT_EQ(LastParameters().userId, "me");
    EXPECT_EQ(LastParameters().password, "secret");
    EXPECT_EQ(LastParameters().data.text, "{}");
}

TEST_F(RequestTest, FindsAnOperationAtItsServer) {
    using ZNRequestHandler::GetUrlFromServletPath;
    // A last slash in the base makes no difference, and a path that is itself a full address
    // replaces the base.
    for (const char* base : {"https://a.org/x", "https://a.org/x/"}) {
        Engine::Service<GlobalSettings>().serverUrl = base;
        EXPECT_EQ(GetUrlFromServletPath("qrux/getuser"), "https://a.org/x/qrux/getuser");
        EXPECT_EQ(GetUrlFromServletPath("https://b.org/?c"), "https://b.org/?c");
    }
}

TEST_F(RequestTest, TellsWhyThereIsNoResult) {
    struct Case {
        const char* answer;
        ResponseStatus status;
        const char* message;
    };
    // An empty object is valid JSON but carries no result, hence INVALID_RESPONSE without a
    // message, whereas null already fails as the wrong kind of value. In the last row the value of
    // user begins at column 20, which the message names without quoting the value.
    for (const Case& c : {
             Case{R"({"serverTime":5,"result":10,"errorMessage":"No such user"})", ResponseStatus::FAILED,
                  "No such user"},
             Case{"", ResponseStatus::INVALID_RESPONSE, "The server response was null or empty"},
             Case{" <HTML><p>", ResponseStatus::WEBREQUEST_ERROR, "Got HTML but expected JSON"},
             Case{"{}", ResponseStatus::INVALID_RESPONSE, ""},
             Case{"null", ResponseStatus::FAILED, "The JSON at line 1, column 1 should be something"},
             Case{R"({"result":1,"user":"secret"})", ResponseStatus::FAILED,
                  "The JSON at line 1, column 20 should be an object for "
                  "ZarvoNet::API::Qrux::GetUser::Response::user"},
         }) {
        answer = c.answer;
        const RequestFailure failure = FailureOf(API::Qrux::GetUser::SendRequest(listener));
        EXPECT_EQ(failure.status, c.status) << c.answer;
        EXPECT_EQ(failure.errorMessage, c.message);
    }
    // The first row carried a serverTime of 5 along with a failed result, and that must not have
    // set the clock.
    EXPECT_FALSE(Utils::TimeUtil::hasServerTime());
}

TEST_F(RequestTest, OnlyWhatIsNoJsonIsAFile) {
    // The length is given because the text holds a null, at which a plain C string would end: 17
    // characters of JSON and two more bytes. It begins like JSON, but the bytes after it make it a
    // file.
    answer = std::string("{\"magicNumber\":1}\0\x01", 19);
    const auto file = Settle(API::GetBlob::SendRequest(listener, {.blobKey = "a"}));
    EXPECT_EQ(file.value().name, "blob");
    EXPECT_EQ(file.value().data, answer);
    answer = R"({"result":1})";
    EXPECT_EQ(FailureOf(API::GetBlob::SendRequest(listener)).status, ResponseStatus::SUCCESS);
    answer = "<!DOCTYPE html><html>Bad gateway</html>";
    EXPECT_EQ(FailureOf(API::GetBlob::SendRequest(listener)).status, ResponseStatus::WEBREQUEST_ERROR);
}

TEST_F(RequestTest, ANewerRequestSilencesTheOneBefore) {
    Engine::Ref<CancelableRequest> slot;
    const auto older = API::Qrux::GetUser::SendRequest(listener, slot, {.userId = "older"});
    // Both requests use the same slot, so this one cancels the older before a frame has run. The
    // older promise is never settled, not even rejected, and the server sees one request only.
    const auto newer = API::Qrux::GetUser::SendRequest(listener, slot, {.userId = "newer"});
    EXPECT_TRUE(Settle(newer).isResolved());
    EXPECT_TRUE(older.isPending());
    EXPECT_EQ(server.requests().size(), 1u);
}

// --- Uploads

using API::Qrux::SetHighscore;

TEST_F(RequestTest, AnUploadAsksFirstAndSendsTheFileThen) {
    // The same answer serves both steps. The address ends with a slash, so the file goes to /put
    // on this server.
    answer = R"({"result":1,"uploadUrl":")" + server.address() + R"(put","bestTime":9.5})";
    const auto upload =
        Settle(SetHighscore::SendRequest(listener, {.boardIds = {"a"}, .time = 9.5}, {{"blob", "replay"}}));
    EXPECT_EQ(upload.value().bestTime, 9.5);
    const auto requests = server.requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_TRUE(requests[0].files.empty());
    EXPECT_EQ(requests[1].path, "/put");
    EXPECT_EQ(requests[1].files.at("blob"), "replay");
    std::string first = requests[0].fields.at("json");
    // The second request repeats the parameters of the first with only this flag turned; 16 is the
    // length of the text that is replaced.
    first.replace(first.find("\"uploaded\":false"), 16, "\"uploaded\":true");
    EXPECT_EQ(requests[1].fields.at("json"), first);
}

TEST_F(RequestTest, AnUploadTellsWhichFilesAreWrong) {
    answer = R"({"result":1,"uploadUrl":")" + server.address() + "\"}";
    const std::string needed =
        " files. You need to send all required files, mark the file as 'optional' if it's not required "
        "server-side.";
    for (const auto& [files, message] : std::vector<std::pair<std::vector<ZNFile>, std::string>>{
             {{}, "Missing 1" + needed},
             {{{"blob", ""}, {"blob", ""}}, "Duplicate files sent: \"blob\""},
             {{{"blob", ""}, {"x", ""}},
              "Unacceptable file sent: \"x\". Files needs to be registered in the servlet as 'required' or "
              "'optional'"}}) {
        const RequestFailure failure = FailureOf(SetHighscore::SendRequest(listener, {}, files));
        EXPECT_EQ(failure.status, ResponseStatus::WRONG_PARAMETERS);
        EXPECT_EQ(failure.errorMessage, "SetHighscore: " + message);
    }
    // One request per case: the server was asked first, and the files were found wrong before
    // anything went to the upload address.
    EXPECT_EQ(server.requests().size(), 3u);

    answer = R"({"result":1})";
    // The files are missing here too, yet the lack of an uploadUrl is what gets reported, so that
    // is checked before the files are.
    EXPECT_EQ(FailureOf(SetHighscore::SendRequest(listener, {}, {})).status,
              ResponseStatus::INVALID_RESPONSE);
}

TEST_F(RequestTest, WhoeverSendsAnUploadMayLeaveItAtTheFirstAnswer) {
    answer = R"({"result":1,"bestTime":8})";
    double bestTime = 0;
    // This overload hands the first answer to a callback and asks for the files only if that
    // returns true. Here it returns false, so the function that would supply them, which throws,
    // must not run, and the promise stays pending.
    const auto upload = SetHighscore::SendRequest(
        listener, {},
        [&](const SetHighscore::Response& response) {
            bestTime = *response.bestTime;
            return false;
        },
        []() -> Promise<std::vector<ZNFile>> { throw std::logic_error("Nobody wants the files"); });
    Settle(upload);
    EXPECT_EQ(bestTime, 8);
    EXPECT_TRUE(upload.isPending());
    EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(RequestTest, ThePasswordGoesToTheServerAlone) {
    Engine::Service<GlobalSettings>().credential = Credential{.userId = "me", .password = "secret"};
    const WebServer other([](const auto&) { return WebServer::Answer{R"({"result":1})"}; });
    // The upload address belongs to another server than serverUrl. The first request still carries
    // the credential, but the one with the file must leave both parts null.
    answer = R"({"result":1,"uploadUrl":")" + other.address() + "\"}";
    EXPECT_TRUE(Settle(SetHighscore::SendRequest(listener, {}, {{"blob", "replay"}})).isResolved());
    EXPECT_EQ(LastParameters().password, "secret");
    const std::string sent = other.requests().at(0).fields.at("json");
    EXPECT_NE(sent.find(R"("userId":null,"password":null)"), sent.npos) << sent;
}

TEST_F(RequestTest, AnAddressNeverHoldsThePassword) {
    Engine::Service<GlobalSettings>().credential = Credential{.userId = "me", .password = "secret"};
    answer = R"({"result":1,"user":{"username":"Anna"}})";
    using API::Qrux::GetUser;
    // Get puts the parameters into the address, so the & has to be escaped to arrive as part of
    // the userId. The credential is left out although one is set.
    const auto user = Settle(ZNRequestHandler::Get<GetUser::Response>(listener, GetUser::servletPath,
                                                                      GetUser::Request{.userId = "a&b"}));
    EXPECT_EQ(user.value().user.username, "Anna");
    EXPECT_EQ(LastParameters().data.text, R"({"userId":"a&b"})");
    EXPECT_EQ(LastParameters().userId, std::nullopt);
    EXPECT_EQ(LastParameters().password, std::nullopt);
}

TEST_F(RequestTest, WhoIsAskedForTheCountryIsThePhoneThenTheServer) {
    answer = R"({"result":1,"countryCode":"fi"})";
    auto& phone = Engine::Service<Telephony>();
    // The country of the SIM comes first. Without it the network's counts if phoneType is 1; with
    // 2 it is passed over and the server is asked. The result is in capitals whatever the source,
    // and only the third case costs a request.
    for (const auto& [sim, type, network, country] :
         {std::tuple("se", 1, "dk", "SE"), std::tuple("", 1, "dk", "DK"), std::tuple("", 2, "dk", "FI")}) {
        phone.simCountryIso = sim;
        phone.phoneType = type;
        phone.networkCountryIso = network;
        EXPECT_EQ(Settle(CountryDetector::FindCountryCode(listener)).value(), country);
    }
    EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(RequestTest, ARunComesBackFromTheRealServerAsItWasSent) {
    const TemporaryFolder folder;
    // The folder is declared before the server so that it outlives it.
    const BackEnd::Server realServer({.dataFolder = folder.path});
    auto& settings = Engine::Service<GlobalSettings>();
    settings.serverUrl = realServer.url();
    const auto login = Settle(API::LoginGuest::SendRequest(listener)).value();
    settings.credential = Credential{.userId = login.userId, .password = login.password};

    const std::string board = BackEnd::GameData::Levels().front() + "|SE";
    // The tail has a null, a line break, dashes and a byte that is not valid UTF-8, which a
    // transfer that treats files as text could cut or alter. The length of 6 is needed because the
    // tail begins with the null.
    const std::string replay = MakeRun(40.5).Serialize() + std::string("\0\r\n--\xFF", 6);
    const auto upload =
        Settle(SetHighscore::SendRequest(listener, {.boardIds = {board}, .time = 40.5}, {{"blob", replay}}));
    EXPECT_EQ(upload.value().bestTime, 40.5);
    const auto blob = Settle(
        API::Qrux::GetHighscoreBlob::SendRequest(listener, {.boardId = board, .userId = login.userId}));
    EXPECT_EQ(blob.value().data, replay);
}
