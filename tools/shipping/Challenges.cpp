#include "tools/shipping/Challenges.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/data/Format.h"
#include "engine/math/Portable.h"
#include "engine/math/Scalar.h"
#include "game/career/MissionWatcher.h"
#include "game/economy/records/Career.h"
#include "game/levels/Level.h"
#include "game/missions/CareerChallenges.h"
#include "game/physics/ParticleWheel.h"
#include "game/race/DriverRace.h"
#include "game/race/FuzzyAI.h"
#include "game/race/GameMode.h"
#include "game/simulation/Bike.h"
#include "game/simulation/Gyro.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/simulation/TrickDetector.h"
#include "tools/Project.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <span>

using namespace Engine;

namespace {

// --- How somebody rides who wants more than to arrive

/// What he does beside riding well, on each stretch of the way.
struct Plan {
    enum class Habit { None, Wheelie, LeanBack, LeanForward, Coast, Count };
    struct Stretch {
        int flips = 0;  ///< in a flight that begins here; forward when below 0
        Habit habit = Habit::None;
    };
    static constexpr float length = 8;  ///< of a stretch, in metres

    double courage = 1;
    double early = 60;    ///< degrees before the end of his last flip he begins to aim for the ground
    double wheelie = 35;  ///< degrees above the ground at which he balances
    std::vector<Stretch> way;

    size_t IndexAt(float distance) const {
        return static_cast<size_t>(std::clamp(distance / length, 0.0f, static_cast<float>(way.size() - 1)));
    }
};

struct Flight {
    size_t takeOff = 0;  ///< the stretch where it began
    double seconds = 0;
};

class TrickRider : public FuzzyAI {
public:
    Plan plan;
    std::vector<Flight> flights;

    PhysicsInput HandleInput() override;

private:
    void FollowFlight(const Bike& bike);
    double GroundAngle() const;
    PhysicsInput RideOn(Plan::Habit habit) const;

    double lastPitch = 0, turned = 0;  ///< degrees; back is above 0
    double turning = 0;                ///< degrees per second, as he feels it
    size_t takeOff = 0;
    bool isFlying = false;
};

void TrickRider::FollowFlight(const Bike& bike) {
    constexpr double shortestJump = 0.3;  // seconds
    const double pitch = -player->physics->gyro->bikeAngle * (180 / std::numbers::pi);
    const double turn = std::remainder(pitch - std::exchange(lastPitch, pitch), 360);
    turned += turn;
    turning = std::lerp(turning, turn / Clock::fixedStep, 0.5);
    isFlying = bike.frontWheelInAirForTime > 0 && bike.rearWheelInAirForTime > 0;
    if (!isFlying) {
        turned = 0;
        takeOff = plan.IndexAt(player->distanceTraveled());
    } else if (bike.airborneForTime > shortestJump) {
        if (flights.empty() || flights.back().takeOff != takeOff) flights.push_back({.takeOff = takeOff});
        flights.back().seconds = bike.airborneForTime;
    }
}

// Below the rear wheel, in degrees.
double TrickRider::GroundAngle() const {
    constexpr float way = 0.35f;  // metres
    const float x = PhysicsScale::ToMetres(player->physics->bike->rearWheel->position().x);
    const Level& level = *player->level;
    const float rise = level.GetCachedElevation(x + way) - level.GetCachedElevation(x);
    return Atan2(static_cast<double>(rise), static_cast<double>(way)) * (180 / std::numbers::pi);
}

PhysicsInput TrickRider::RideOn(Plan::Habit habit) const {
    using enum Plan::Habit;
    if (habit == LeanBack) return {.throttle = true, .leanLeft = true};
    if (habit == Coast) return {};
    if (habit == LeanForward) return {.throttle = true, .leanRight = true};

    // Who balances knows where the bike will be in a moment.
    constexpr double foresight = 0.15;               // seconds
    constexpr double tolerance = 2, dangerous = 25;  // degrees
    const double height = lastPitch - GroundAngle() + foresight * turning;
    const bool isFallingOver = height > plan.wheelie + dangerous;
    const bool isLow = height < plan.wheelie - tolerance;
    const bool isHigh = height > plan.wheelie + tolerance;
    return {.throttle = !isFallingOver, .brake = isFallingOver, .leanLeft = isLow, .leanRight = isHigh};
}

PhysicsInput TrickRider::HandleInput() {
    const Bike& bike = *player->physics->bike;
    courage = plan.courage;
    const PhysicsInput usual = FuzzyAI::HandleInput();
    if (!player->isStartGateOpen() || player->hasCrossedFinishLine || bike.isCrashing) return usual;
    FollowFlight(bike);
    const int flips = isFlying ? plan.way[takeOff].flips : 0;
    if (std::abs(turned) < 360 * std::abs(flips) - plan.early) {
        const bool isBackflip = flips > 0;
        return {
            .throttle = isBackflip, .brake = !isBackflip, .leanLeft = isBackflip, .leanRight = !isBackflip};
    }
    // Who wants a wheelie after a jump comes down on the rear wheel.
    const Plan::Habit habit = plan.way[plan.IndexAt(player->distanceTraveled())].habit;
    const bool isUsual = habit == Plan::Habit::None || (isFlying && habit != Plan::Habit::Wheelie);
    return isUsual ? usual : RideOn(habit);
}

// --- A race of them

/// Tells a rider's own copy of the track's challenges what he does.
class ChallengeWatcher : public MissionWatcher {
public:
    ChallengeWatcher(const Player& player, const ShippedTrack& track, std::string_view challenges)
        : MissionWatcher(player),
          all(CareerChallenges::Parse(challenges)),
          challenges(all.GetTrack(track.zone, track.number)->challenges),
          courses(challenges.size()) {}

    /// How a challenge went.
    struct Course {
        float progress = 0;  ///< the most that he had of it for a moment
        float distance = 0;  ///< how far he came before he had failed, in metres
    };
    const std::vector<std::unique_ptr<TrackChallenge>>& list() const { return challenges; }
    const Course& CourseOf(size_t challenge) const { return courses[challenge]; }
    void Tell(const MissionEvent& event) override {
        for (const auto& challenge : challenges) challenge->Hear(event);
    }

protected:
    void TellBefore(const TrackChallenge::Frame& frame) override {
        for (const auto& challenge : challenges) challenge->BeforeTrickDetection(frame);
    }
    void TellAfter(const TrackChallenge::Frame& frame) override {
        for (size_t i = 0; i < challenges.size(); ++i) {
            TrackChallenge& challenge = *challenges[i];
            challenge.AfterTrickDetection(frame);
            courses[i].progress = std::max(courses[i].progress, challenge.currentProgress);
            if (!challenge.hasFailed) courses[i].distance = std::max(courses[i].distance, frame.playerX);
        }
    }

private:
    CareerChallenges all;
    const std::vector<std::unique_ptr<TrackChallenge>>& challenges;
    std::vector<Course> courses;
};

struct Attempt {
    Plan plan;
    std::vector<Flight> flights;
    std::vector<float> progress;  ///< of each challenge; 2 when he has fulfilled it and won
};

class TrickRace : public GameMode {
public:
    double bike = 0;
    std::vector<Plan> plans;
    std::vector<Ref<Player>> riders;

    void AddRacers() override {
        for (const Plan& plan : plans) {
            Player& player = AddAI<TrickRider>();
            auto& rider = static_cast<TrickRider&>(*player.playerAI);
            rider.skill = 1;
            rider.plan = plan;
            player.physics->SetBikePartAttributes({bike, bike, bike, bike, bike});
            player.SetShown(false);
            riders.emplace_back(player);
        }
    }

protected:
    void ShowOverlay() override {}
};

/// At the finish, or when he can no longer win.
Attempt Judge(const Player& player, ChallengeWatcher& watcher, const ShippedTrack& track) {
    const auto& ghosts = track.level.replays;
    const float time = player.raceTime;
    const auto place =
        std::ranges::count_if(std::span(ghosts).first(track.isBoss() ? 1 : ghosts.size()),
                              [&](const auto& ghost) { return ghost->header.finishTime < time; });
    const bool won = player.hasCrossedFinishLine && ZarvoNet::Qrux::UserData::Career::DidWinByPlacement(
                                                        static_cast<int>(place), track.isBoss());
    if (player.hasCrossedFinishLine)
        watcher.Tell({.kind = MissionEvent::Kind::FinishTimesCollected,
                      .seconds = time,
                      .bestEnemyTime = ghosts.front()->header.finishTime});
    const auto& rider = static_cast<const TrickRider&>(*player.playerAI);
    Attempt attempt{rider.plan, rider.flights, {}};
    // Of two who fail, the one is nearer who had more of it, who failed later, and who was faster.
    const float finish = track.level.finishLinePosition();
    const float haste = 5 * player.distanceTraveled() / finish / std::max(time, 1.0f);
    for (size_t i = 0; i < watcher.list().size(); ++i) {
        const TrackChallenge& challenge = *watcher.list()[i];
        const auto& [progress, distance] = watcher.CourseOf(i);
        const float done = challenge.isCompleted ? 1 : 0.6f * challenge.storedProgress + 0.1f * progress;
        attempt.progress.push_back(won && challenge.isCompleted ? 2
                                                                : done + 0.5f * distance / finish + haste);
    }
    return attempt;
}

std::vector<Attempt> Race(const ShippedTrack& track, std::vector<Plan> plans, std::string_view challenges) {
    Application& application = Application::Current();
    auto& race = SceneObject::Create("TrickRace").Add<TrickRace>();
    race.bike = DriverRace::BikeOfTier(track.meta.targetBikeTier);
    race.plans = std::move(plans);
    race.RebuildLevel(SceneObject::Create("Level", &race.object()).Add<Level>(), track.level);
    application.RunFor(0.5);
    std::vector<std::unique_ptr<ChallengeWatcher>> watchers;
    std::vector<TrickDetector> detectors;
    for (const Player* rider : race.riders)
        detectors.emplace_back(
            *watchers.emplace_back(std::make_unique<ChallengeWatcher>(*rider, track, challenges)));
    race.gameCore.StartRace();

    const auto& ghosts = track.level.replays;
    const float longest = (track.isBoss() ? ghosts.front() : ghosts.back())->header.finishTime;
    std::vector<Attempt> attempts;
    while (attempts.size() < race.riders.size()) {
        application.RunFrame();
        for (size_t i = 0; i < race.riders.size(); ++i) {
            Player* rider = race.riders[i];
            if (!rider) continue;
            detectors[i].CheckForTricks(*rider->physics, rider->snapshot, Clock::fixedStepFloat);
            const bool isOver = rider->snapshot.hasCrossedFinishLine;
            if (!isOver && race.gameCore.raceClock.pausableTime < longest) continue;
            attempts.push_back(Judge(*rider, *watchers[i], track));
            race.riders[i] = nullptr;
            race.RemovePlayer(*rider);
        }
    }
    race.object().RemoveNow();
    return attempts;
}

// --- The search

class Search {
public:
    explicit Search(const LevelData& level)
        : stretches(static_cast<size_t>(level.finishLinePosition() / Plan::length) + 1),
          lapLength(level.trackData.lapLength()),
          laps(level.trackData.laps) {}

    /// The first ones do the same on the whole way.
    std::vector<Plan> Begin() const {
        std::vector<Plan> plans;
        for (const double courage : {1.0, 0.85})
            for (const auto habit : {Plan::Habit::None, Plan::Habit::Wheelie})
                for (const int flips : {0, 1, -1, 2}) {
                    Plan plan{.courage = courage};
                    plan.way.assign(stretches, {flips, habit});
                    plans.push_back(std::move(plan));
                }
        return plans;
    }

    /// The fastest rider, who does no tricks, shows where there is time for them, and where to slow down.
    static std::vector<Plan> ChangeLongestFlights(const Attempt& fastest) {
        constexpr size_t most = 8;
        std::vector<Flight> flights = fastest.flights;
        std::ranges::stable_sort(flights, std::greater(), &Flight::seconds);
        std::vector<Plan> plans;
        for (const auto& [first, second] : {std::pair(1, 1), std::pair(-1, -1), std::pair(1, -1)}) {
            Plan plan = fastest.plan;
            for (size_t i = 0; i < std::min(flights.size(), most); ++i) {
                plan.way[flights[i].takeOff].flips = i % 2 ? second : first;
                plans.push_back(plan);
            }
        }
        for (const size_t run : {1, 2}) {
            Plan plan = fastest.plan;
            for (size_t i = 0; i < std::min(flights.size(), most); ++i) {
                for (size_t before = 0; before < std::min(run, flights[i].takeOff); ++before)
                    plan.way[flights[i].takeOff - before].habit = Plan::Habit::Coast;
                plans.push_back(plan);
            }
        }
        return plans;
    }

    /// Takes what the best ones did, and changes some of it where they flew.
    Plan Vary(const std::vector<Attempt>& best) {
        const Attempt& model = best[Below(best.size())];
        Plan plan = model.plan;
        plan.early = random.Float(20, 150);
        if (random.Float() < 0.3f) plan.courage = static_cast<double>(random.Float(0.6f, 1));
        if (random.Float() < 0.3f) plan.wheelie = static_cast<double>(random.Float(20, 60));
        const auto longest = [&] { return random.Float() < 0.5f ? 3 : 12; };  // stretches
        if (random.Float() < 0.6f)
            for (int change = random.Int(1, 4); change > 0 && !model.flights.empty(); --change)
                plan.way[model.flights[Below(model.flights.size())].takeOff].flips = random.Int(-2, 3);
        if (random.Float() < 0.6f) {
            const auto habit = static_cast<Plan::Habit>(random.Int(0, static_cast<int>(Plan::Habit::Count)));
            const size_t from = Below(stretches), to = std::min(from + Below(longest()) + 1, stretches);
            for (size_t i = from; i < to; ++i) plan.way[i].habit = habit;
            // What is asked of a lap may be asked of each.
            if (laps > 1 && random.Float() < 0.5f) RepeatLap(plan, from);
        }
        return plan;
    }

private:
    /// Does on each lap what the plan does on the lap of a stretch.
    void RepeatLap(Plan& plan, size_t stretch) const {
        const std::vector<Plan::Stretch> way = plan.way;
        const auto placeOf = [](size_t i) { return (static_cast<float>(i) + 0.5f) * Plan::length; };
        const float lap = std::floor(placeOf(stretch) / lapLength) * lapLength;
        for (size_t i = 0; i < way.size(); ++i)
            plan.way[i] = way[plan.IndexAt(lap + std::fmod(placeOf(i), lapLength))];
    }
    size_t Below(size_t end) { return static_cast<size_t>(random.Int(0, static_cast<int>(end))); }

    size_t stretches;
    float lapLength;  ///< in metres
    int laps;
    Random random;
};

/// Lets riders race so often, who learn from those that came near. Adds the challenges that they fulfil.
void Try(const ShippedTrack& track, std::string_view challenges, Search& search, int races,
         std::vector<bool>& fulfilled) {
    constexpr size_t ridersForEach = 12, models = 8;
    std::vector<std::vector<Attempt>> best;  // for each challenge, the nearest first
    std::vector<Plan> plans = search.Begin();
    Attempt fastest;  // of those who do the same on the whole way
    for (int race = 0; race < races && !plans.empty(); ++race) {
        const std::vector<Attempt> attempts = Race(track, std::move(plans), challenges);
        plans.clear();
        if (race == 0) fastest = attempts.front();
        best.resize(attempts.front().progress.size());
        fulfilled.resize(best.size());
        for (size_t i = 0; i < best.size(); ++i) {
            std::ranges::copy(attempts, std::back_inserter(best[i]));
            std::ranges::stable_sort(best[i], std::greater(),
                                     [&](const Attempt& attempt) { return attempt.progress[i]; });
            // Who comes about as near has mostly done the same. The next ones should learn from different
            // ones.
            const auto same = std::ranges::unique(
                best[i], {}, [&](const Attempt& attempt) { return std::lround(attempt.progress[i] * 200); });
            best[i].erase(same.begin(), same.end());
            best[i].resize(std::min(best[i].size(), models));
            if (best[i].front().progress[i] >= 2) fulfilled[i] = true;
            if (fulfilled[i]) continue;
            for (size_t rider = 0; rider < ridersForEach; ++rider) plans.push_back(search.Vary(best[i]));
        }
        if (race == 0 && !plans.empty()) plans = Search::ChangeLongestFlights(fastest);
    }
}

}  // namespace

Faults FindHopelessChallenges(const ShippedTrack& track) {
    const std::string challenges = ReadFile(InProject("assets/data/Challenges.json"));
    const Application application;
    Search search(track.level);
    std::vector<bool> fulfilled;
    // What the first ones learn from each other can lead nowhere. Then others begin anew, with more time.
    for (const int races : {20, 40, 80})
        if (fulfilled.empty() || std::ranges::count(fulfilled, false) > 0)
            Try(track, challenges, search, races, fulfilled);
    Faults faults;
    for (size_t i = 0; i < fulfilled.size(); ++i)
        if (!fulfilled[i]) faults.push_back(Format("nobody has fulfilled challenge {0}", i + 1));
    return faults;
}
