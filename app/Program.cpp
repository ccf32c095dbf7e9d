/*
 * Turns the command line into one run of the game and its outcome into an exit code. RunProgram
 * reads the arguments into a CommandLine, then prints the help or hands over to Play, and turns
 * exceptions into a line on stderr. Play claims the data folder, starts a server of its own if
 * none was named, makes the Application and sets up the services before the first frame. Then the
 * menus, a scene or a race begin, and at the end the picture and the sound are saved. Loading goes
 * on while WaitFor runs frames, so the helpers that load need a current Application.
 */
#include "app/Program.h"

#include "engine/core/Application.h"
#include "engine/core/DataHome.h"
#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/draw/Screen.h"
#include "engine/net/WebRequest.h"
#include "engine/sound/AudioOutput.h"
#include "engine/ui/Font.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ServerName.h"
#include "game/developer/GameModes.h"
#include "game/foundation/DebugStopwatch.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/levels/LevelFinder.h"
#include "game/race/GameMode.h"
#include "game/race/HUDDebugInfo.h"
#include "game/services/GameServices.h"
#include "game/services/ZarvoLogger.h"
#include "game/shell/DataFolder.h"
#include "game/shell/EntryPoint.h"
#include "game/simulation/InputScript.h"
#include "server/Database.h"
#include "server/Server.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

using namespace Engine;

namespace {

// HelpText replaces the words in braces. Each of them has to stay in this text, spelled as it is
// there.
constexpr std::string_view help = R"(usage: qrux [options]
  --headless      run without a window
  --fast          run as fast as the machine can, 1/60 s of the game for each frame
  --data DIR      keep the player's files in this folder
  --picture FILE  save what the screen shows at the end, as PNG
  --record FILE   save what the speakers would play, as WAV; they stay silent
  --seconds N     end after so long; a run without a window that is asked for a picture ends after one
  --server URL    use this server; without one the game runs its own, beside the player's files
  --player NAME   sign in as NAME, as if a phone knew who plays; only a server of your own believes it
  --mode NAME     race at once, without the menus; NAME is one of
                  {MODES}
  --level WHAT    the same on this level: its id, its file, or the number of a generated one
  --input FILE    race and ride as the file says;
                  {LINE}
                  {KEYS}
  --scene NAME    begin with this scene of assets/templates/Scenes instead of the menus
  --debug         show what developers look at over a race
  --help          show this text
)";

// Fills the gaps in the help from the lists that the game itself uses, so that a new mode or key
// shows up without a change here.
std::string HelpText() {
    std::string modes;
    for (const GameModes::Mode& mode : GameModes::all())
        modes += (modes.empty() ? "" : " ") + std::string(mode.name);
    std::string text(help);
    const std::pair<std::string_view, std::string> contents[]{
        {"{MODES}", modes}, {"{LINE}", std::string(InputScript::format)}, {"{KEYS}", InputScript::keys()}};
    // Replaces the first occurrence alone. If a place were absent, find would return npos and
    // replace would throw std::out_of_range.
    for (const auto& [place, words] : contents) text.replace(text.find(place), place.size(), words);
    return text;
}

// Ends the program with code 2 and a hint at --help, where other exceptions give 1. WaitFor throws
// it as well, so a level or race that fails to load counts as a wrong option.
struct WrongOption : std::runtime_error {
    using runtime_error::runtime_error;
};

// What the arguments ask for, with defaults for all that they leave out. An empty text or path
// means that the option was not given.
struct CommandLine {
    Application::Options options{.dataFolder = {}, .isHeadless = false, .isFast = false};
    std::filesystem::path picture;
    std::filesystem::path recording;  // of the sound
    double seconds = 0;               // 0 for as long as the player likes
    std::string server;
    std::string player;  // whom the stand-in for a phone's game service knows
    std::string scene;
    std::string mode;
    std::string level;
    std::filesystem::path input;
    bool isDebugging = false;
    bool wantsHelp = false;

    explicit CommandLine(const std::vector<std::string>& arguments) {
        // Options that take no value. The pointers lead into this object, and the map is gone when
        // the constructor ends.
        const std::map<std::string_view, bool*> flags{{"--headless", &options.isHeadless},
                                                      {"--fast", &options.isFast},
                                                      {"--debug", &isDebugging},
                                                      {"--help", &wantsHelp}};
        // Makes a setter for one member. The type of the place is deduced, so the same lambda
        // serves strings and paths.
        const auto into = [](auto& place) { return [&](const std::string& value) { place = value; }; };
        const std::map<std::string_view, std::function<void(const std::string& value)>> values{
            {"--data", into(options.dataFolder)},
            {"--picture", into(picture)},
            {"--record", into(recording)},
            {"--seconds", [&](const std::string& value) { seconds = ParseNumber(value); }},
            {"--server", [&](const std::string& value) { server = AddressOf(value); }},
            {"--player", into(player)},
            {"--scene", into(scene)},
            {"--mode", into(mode)},
            {"--level", into(level)},
            {"--input", into(input)}};
        // An option that is given twice keeps its last value, as each one simply overwrites the
        // member.
        for (auto next = arguments.begin(); next != arguments.end(); ++next) {
            const std::string& name = *next;
            if (const auto flag = flags.find(name); flag != flags.end()) {
                *flag->second = true;
            } else if (const auto value = values.find(name); value != values.end()) {
                // Steps on to the value, whatever it looks like: after --data, even --fast is
                // taken as a folder. The name is a reference to the element and not to the
                // iterator, so it still names the option in the message.
                if (++next == arguments.end()) throw WrongOption(name + " needs a value");
                value->second(*next);
            } else {
                throw WrongOption("unknown option " + name);
            }
        }
        // The default is looked up after the loop, so DataHome is not asked when --data was given.
        if (options.dataFolder.empty()) options.dataFolder = DataHome("qrux");
        // Without a window nobody could end the run, so --headless --picture a.png gets one
        // second. As Play looks at the seconds first, this also holds when an input file is given.
        if (seconds == 0 && options.isHeadless && !picture.empty()) seconds = 1;
    }

    // One of the three is enough. OpenRace copes with the others being empty: FindLevel then
    // generates a level, and no script is set.
    bool isForRace() const { return !mode.empty() || !level.empty() || !input.empty(); }

    // Puts a scheme before a text in which OriginOf finds no origin, and makes the address end
    // with a slash, without doubling one that is there.
    static std::string AddressOf(const std::string& text) {
        const std::string url = OriginOf(text).empty() ? "http://" + text : text;
        return url + (url.ends_with('/') ? "" : "/");
    }

    // Takes the whole text or nothing: "1.5" gives 1.5, while "10s" is refused because reading
    // stops at the s. Zero is refused too, as it stands for no limit.
    static double ParseNumber(const std::string& text) {
        double number = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // Written as !(number > 0) so that it also catches "nan", which from_chars accepts and for
        // which number <= 0 would be false.
        if (error != std::errc() || end != text.data() + text.size() || !(number > 0))
            throw WrongOption(text + " is no number of seconds");
        return number;
    }
};

// The game can do without it. The notice is a term for what the player has to know of it.
std::unique_ptr<BackEnd::Server> StartServer(const std::filesystem::path& dataFolder, std::string& notice) {
    try {
        auto server = std::make_unique<BackEnd::Server>(
            BackEnd::Server::Options{.dataFolder = dataFolder, .hasRiders = true});
        // A notice does not mean that there is no server: this one is returned and used all the
        // same.
        if (server->wasDamaged()) notice = "Errors/NewServer";
        return server;
    } catch (const std::exception& error) {
        Log::Error(error.what());
        // Tells a database that is too new for this program from all other failures, as the player
        // is shown a different term for it.
        const bool isGameOld = dynamic_cast<const BackEnd::Database::TooNew*>(&error);
        notice = isGameOld ? "Errors/OldGame" : "Errors/NoServer";
        return nullptr;
    }
}

// What ./tool server has written into its folder for whoever runs it. Empty for all other servers.
std::string FindOwnerPassword(const std::string& server) {
    try {
        // Both stay empty if the file cannot be opened, as a failed stream does not throw here.
        std::string url, password;
        std::ifstream(DataHome("qrux-server") / BackEnd::Server::ownerFile) >> url >> password;
        // The password is handed out only if the file was written for the same origin. Comparing
        // origins instead of whole addresses lets a path or a final slash differ.
        return OriginOf(url) == OriginOf(server) ? password : "";
    } catch (const std::runtime_error&) {
        return "";  // he has no home
    }
}

// Turns the null of a template that was not found into an error, so callers may use the result
// without a check.
std::shared_ptr<Template> FindScene(const std::string& name) {
    const auto scene = Resources::Load<Template>("Scenes/" + name);
    if (!scene) throw WrongOption("there is no scene " + name);
    return scene;
}

// Runs the game until a promise is settled, and raises what went wrong.
template <class T>
void WaitFor(const Promise<T>& promise, const std::string& what) {
    // Frames have to run here, or nothing would move the work on. The loop also ends when the
    // application quits.
    Application& application = Application::Current();
    while (promise.isPending() && !application.isQuitting()) application.RunFrame();
    // Reached with a promise that is still pending if the application is quitting. That is raised
    // as well, but without a reason, since only a rejected promise has a failure to quote.
    if (!promise.isResolved())
        throw WrongOption(what + (promise.isRejected() ? ": " + promise.failure().message : ""));
}

// Without a wish it generates a level from a random number; otherwise it runs frames until the
// wanted one is found. WaitFor throws unless the promise is resolved, so value() is there to read.
LevelData FindLevel(const std::string& wanted) {
    Application& application = Application::Current();
    if (wanted.empty()) return LevelFinder::Generate(application.random.Int(1, 1000000));
    const auto level = LevelFinder::Find(application.helper(), wanted);
    WaitFor(level, "the level " + wanted + " cannot be opened");
    return level.value();
}

GameMode* OpenRace(const CommandLine& commandLine) {
    // FindLevel may run frames of its own, and it is done before the race is started.
    const Promise<> started = GameModes::Start(commandLine.mode, FindLevel(commandLine.level));
    // Looked up before the wait, so that the script is in place when WaitFor runs the frames of
    // the loading.
    const Ref<GameMode> race = FindInScenes<GameMode>();
    if (race && !commandLine.input.empty())
        race->script = InputScript(ReadFile(commandLine.input), commandLine.input);
    WaitFor(started, "the race cannot be loaded");
    return race;
}

// One line for each player in the order of the ranking, with place, time and name. Someone in
// second place who has not finished gets "2 - name".
std::string ResultOf(const GameMode& race) {
    std::string result;
    int place = 0;
    for (const Player* player : race.ranking()) {
        const double time = static_cast<double>(player->raceTime);
        result += std::to_string(++place) + " " +
                  (player->hasCrossedFinishLine ? Utils::RaceTimeUtil::FormatTime(time) : "-") + " " +
                  player->username + "\n";
    }
    return result;
}

// Lets a race without a window run to its end, and tells how everybody fared.
void FinishRace(const Ref<GameMode>& race) {
    // Compared with the clock of the application, not with a time counted from the start of the
    // race. It ends a run in which nobody ever finishes.
    constexpr double longest = 600;  // seconds
    Application& application = Application::Current();
    std::string result;
    while (race && !race->isOver() && application.clock.time < longest) {
        application.RunFrame();
        // Taken anew after each frame, because the race may be gone after the next one. The last
        // result is then still there to print.
        if (race) result = ResultOf(*race);  // some modes end by themselves
    }
    std::fputs(result.c_str(), stdout);
}

// Others may look at it, too, unlike the player's files.
void Save(const std::filesystem::path& path, const std::string& content) {
    // A bare file name has no parent, so there is no folder to make.
    if (path.has_parent_path()) create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    // Flushing brings out errors that would otherwise appear only when the destructor closes the
    // file, where nobody would hear of them.
    if (!(file << content << std::flush)) throw std::runtime_error(path.string() + " cannot be written");
}

// Returns what the program tells who has started it.
int Play(const CommandLine& commandLine) {
    PrepareMemory();
    // Held until Play returns. As it is made first, it is destroyed after the server and the
    // application that use the folder.
    const auto folder = DataFolder::Claim(commandLine.options);
    if (!folder) return 1;
    // Made before the application, so that it ends when nobody is connected any more.
    std::string notice;
    // Started only if no server was named. If that fails, the result is null, the notice says why,
    // and the game goes on.
    const auto server =
        commandLine.server.empty() ? StartServer(commandLine.options.dataFolder, notice) : nullptr;
    Application application(commandLine.options);
    *HUDDebugInfo::shouldShow = *DebugStopwatch::isReporting = commandLine.isDebugging;
    GameServices::StandIn(commandLine.player);
    auto& settings = Service<ZarvoNet::GlobalSettings>();
    settings.serverUrl = server ? server->url() : commandLine.server;
    // A server of our own tells its password directly; for another one it has to be found in the
    // owner's file.
    settings.ownerPassword = server ? server->ownerPassword() : FindOwnerPassword(commandLine.server);
    Service<ZarvoNet::ServerName>().text = OriginOf(commandLine.server);
    ZarvoLogger::OnLoad();
    Font::Of(TextStyle::Body);  // nobody can play without letters, so tell now
    const auto scene = commandLine.scene.empty() ? nullptr : FindScene(commandLine.scene);
    auto& start = SceneObject::Create("EntryPoint").Add<EntryPoint>();
    // The menus would get in the way of a scene or race that was asked for. This is set before the
    // first frame runs.
    start.opensMenus = !scene && !commandLine.isForRace();
    start.notice = notice;
    // Begins before the loading, so sounds of the first frames are recorded too.
    if (!commandLine.recording.empty()) Service<AudioOutput>().Record();
    Ref<GameMode> race;
    // A scene or race needs what the entry point loads. For the menus there is no wait here; Run
    // simply begins.
    if (scene || commandLine.isForRace()) WaitFor(start.loading(), "the game cannot be loaded");
    if (scene)
        scene->Instantiate();
    else if (commandLine.isForRace())
        race = OpenRace(commandLine);  // before the window, which then shows it whole at once
    if (!application.options.isHeadless) Screen::Open("Qrux");

    // A given time comes first. Otherwise a scripted race without a window ends when it is over,
    // and anything else runs until the application quits.
    if (commandLine.seconds > 0)
        application.RunFor(commandLine.seconds);
    else if (application.options.isHeadless && !commandLine.input.empty() && race)
        FinishRace(race);
    else
        application.Run();
    // Captured while the application still lives, after the last frame of the run.
    if (!commandLine.picture.empty()) Save(commandLine.picture, Screen::Capture().ToPng());
    if (!commandLine.recording.empty())
        Save(commandLine.recording, Service<AudioOutput>().recording().ToWav());
    return 0;
}

}  // namespace

int RunProgram(int count, char** arguments) {
    try {
        // The first argument is the program's own name and is left out. The two pointers are the
        // range from which the vector of strings is made.
        const CommandLine commandLine({arguments + 1, arguments + count});
        // Asked after the whole line has been read, so a wrong option beside --help is still
        // reported as an error.
        if (commandLine.wantsHelp) {
            std::fputs(HelpText().c_str(), stdout);
            return 0;
        }
        return Play(commandLine);
    } catch (const WrongOption& error) {
        std::fprintf(stderr, "qrux: %s; --help lists the options\n", error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "qrux: %s\n", error.what());
        return 1;
    }
}
