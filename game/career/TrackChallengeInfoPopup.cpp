/*
 * Fills a popup with one track of a zone and slides to its neighbours. Init and Slide both go
 * through ShowTrack, which checks that the track is open, loads its description, stores its number
 * and then draws the challenges, prizes and arrows. The fastest player comes later by a separate
 * request and is kept in leader, for the click that watches or races his run. Track numbers start
 * at 1, while the saved progress counts from 0.
 */
#include "game/career/TrackChallengeInfoPopup.h"

#include "engine/core/Log.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/CanvasGroup.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/UserName.h"
#include "game/backend/api/Highscores.h"
#include "game/career/CareerRaces.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Prizes.h"
#include "game/economy/records/Career.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/levels/LevelManager.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/missions/MissionManager.h"
#include "game/play/PlayLeaderboardMode.h"
#include "game/services/Analytics.h"
#include "game/simulation/ReplayDownload.h"

#include <algorithm>
#include <array>

using namespace Engine;
using ZarvoNet::API::Qrux::GetLeaderboard;
using ZarvoNet::Qrux::UserData::Career;

ENGINE_TYPE(TrackChallengeInfoPopup)

void TrackChallengeInfoPopup::Init(int zone, int track) {
    zoneNumber = zone;
    // Without a first track there is nothing to show, so a failure closes the popup here; in Slide
    // it stays open.
    ShowTrack(track).Fail(*this, [this](const Failure& failure) {
        GenericErrorPopup::Open()->Init(failure);
        Close();
    });
}

bool TrackChallengeInfoPopup::IsOpen(int track) const {
    // A track without a cached id is closed even when debugging unlocks all tracks, and its
    // progress is not looked up.
    if (CareerManager::GetCachedTrackId(zoneNumber, track).empty()) return false;
    const auto* progress = UserDataManager::Get<Career>().data.GetTrackProgress(zoneNumber, track - 1);
    return CareerManager::debug().unlockAllTracks || (progress && progress->isUnlocked);
}

Promise<> TrackChallengeInfoPopup::ShowTrack(int track) {
    if (!IsOpen(track)) throw Rejection("There is no such track, or it is locked");
    const std::string id = CareerManager::GetCachedTrackId(zoneNumber, track);
    const auto loading = LevelManager::LoadLevelMeta(*this, id);
    const auto meta = co_await loading;
    // Set only after loading, so a failure leaves the former track and its number in place. The
    // calls below read the number, so it must come before them.
    trackNumber = track;
    const bool isBoss = CareerManager::IsBossTrack(track);
    title->text = meta->name;
    sign->texture = Resources::Load<Texture>(isBoss ? "Icons/boss" : "Icons/flag");
    namePlate->colour = Style::ColourOf(isBoss ? "red" : "ink");
    ShowChallenges();
    ShowPrizes();
    previousButton->isInteractable = IsOpen(track - 1);
    nextButton->isInteractable = IsOpen(track + 1);
    LoadLeader(id);
    Analytics::CareerInspectTrack(id, zoneNumber, track);
}

void TrackChallengeInfoPopup::ShowChallenges() const {
    const auto* track = MissionManager::careerChallenges().GetTrack(zoneNumber, trackNumber);
    const auto reward = CareerManager::GetChallengeReward(zoneNumber);
    for (size_t i = 0; i < challengeInfos.size(); ++i) {
        // Rows beyond the track's challenges are hidden, and all of them are when the track has no
        // entry.
        const bool exists = track && i < track->challenges.size();
        challengeInfos[i]->object().SetActive(exists);
        if (!exists) continue;
        const bool isDone = MissionManager::IsCompleted(*track->challenges[i]);
        challengeInfos[i]->Show(*track->challenges[i], isDone,
                                isDone || !reward ? "" : reward->ToStringWithSprites());
        challengeInfos[i]->description->colour = Style::ColourOf(isDone ? "dust" : "ink");
    }
}

void TrackChallengeInfoPopup::ShowPrizes() const {
    constexpr float usualHeight = 196, wholeHeight = 300;
    const bool isBoss = CareerManager::IsBossTrack(trackNumber);
    const int best = UserDataManager::Get<Career>().data.GetTrackPlacement(zoneNumber, trackNumber - 1);
    std::array<Reward, 3> open;  // what each place still pays
    for (const auto& [place, reward] : CareerManager::GetRewards(zoneNumber, trackNumber, best, 0)) {
        // A boss's rewards are all added up in the first slot. Otherwise each place has its own,
        // so places must run from 0 to 2.
        Reward& prize = open[isBoss ? 0 : static_cast<size_t>(place)];
        prize = prize + Prizes::WithoutDuplicates(reward);
    }
    ShowFirstPlace(open.front());
    winner->SetHeight(isBoss ? wholeHeight : usualHeight);
    for (size_t i = 0; i < otherRewards.size(); ++i) {
        otherRewards[i]->object().parent()->SetActive(!isBoss);
        // The first slot belongs to the winner, so the first of these texts takes the second
        // place's prize.
        otherRewards[i]->text = open[i + 1].ToStringWithSprites();
    }
    // An empty slot means that this place has nothing left to pay.
    for (size_t i = 0; i < paid.size(); ++i) paid[i]->SetActive(open[i].isEmpty());
}

// One thing is shown, two are named: each by two lines, its kind and its name. Then comes the money.
void TrackChallengeInfoPopup::ShowFirstPlace(const Reward& reward) const {
    constexpr float besidePicture = 202, alone = 36;
    constexpr float leastWidth = 126, shortWidth = 190, longWidth = 320;
    std::vector<std::string> lines;
    // There is room for a single picture, so two things are told by their lines alone.
    const bool hasPicture = reward.itemRewards.size() == 1;
    for (const auto& [id, amount] : reward.itemRewards) {
        const Thing thing{id, amount};
        if (hasPicture) part->Show(thing);
        lines.insert(lines.end(), {thing.kind(), thing.name()});
    }
    // Fills up or cuts the lines so that the money lands in the last text. With five texts, one
    // thing gives two lines, two empty ones follow, and the money is the fifth.
    lines.resize(firstRewards.size() - 1);
    lines.push_back(Reward(reward.soft, reward.hard, reward.xp).ToStringWithSprites());
    firstRewards.back()->size = Style::Number(reward.itemRewards.empty() ? "number" : "item");
    part->object().SetActive(hasPicture);
    firstPlace->offsetMin.x = hasPicture ? besidePicture : alone;
    for (size_t i = 0; i < firstRewards.size(); ++i) {
        // Texts without a line are hidden.
        firstRewards[i]->object().SetActive(!lines[i].empty());
        firstRewards[i]->text = lines[i];
        // The first line is narrower than those below it: 126 against 190 beside a picture, 290
        // against 320 without one.
        const float besideMedal = hasPicture ? leastWidth : longWidth - 30;
        firstRewards[i]->rectangle().SetWidth(i == 0 ? besideMedal : hasPicture ? shortWidth : longWidth);
    }
}

void TrackChallengeInfoPopup::LoadLeader(const std::string& trackId) {
    // Hidden at once, so that the former track's leader doesn't stand on the new track while the
    // answer is awaited. It stays hidden when the board is empty.
    worldLeader->object().SetActive(false);
    GetLeaderboard::SendRequest(*this, {.boardId = trackId, .pageSize = 1})
        .Done(*this, [this, trackId](const GetLeaderboard::Response& board) {
            // The player may have moved on before the answer comes; a leader of another track is
            // dropped.
            const bool isShown = trackId == CareerManager::GetCachedTrackId(zoneNumber, trackNumber);
            if (isShown && !board.highscores.empty()) ShowLeader(board.highscores.front());
        });
}

void TrackChallengeInfoPopup::ShowLeader(const ZarvoNet::LeaderboardScore& score) {
    leader = score;
    // The name is replaced in the stored score, so the question, the spinner and the race use the
    // same one.
    leader.user.username = NameOf(leader.user);
    const auto& settings = Service<ZarvoNet::GlobalSettings>();
    // The credential is read only after the login is confirmed.
    const bool isOwn = settings.isLoggedIn() && leader.user.userId == settings.credential->userId;
    worldLeader->object().SetActive(true);
    worldLeader->look = isOwn ? Slab::Look::Go : Slab::Look::Dark;
    leaderName->text = leader.user.username;
    leaderTime->text = Utils::RaceTimeUtil::FormatTime(leader.time);
}

void TrackChallengeInfoPopup::OnClickWorldLeader() {
    using Button = AlertPopup::Button;
    AlertPopup::ShowNonLocalized(AlertPopup::Type::YesNoCancel, leader.user.username,
                                 Localisation::Text("Menus/Career/LeaderRun"),
                                 Localisation::Text("Menus/Main/Race"), Localisation::Text("General/Watch"))
        .Done(*this, [this](Button answer) {
            // The No button says "Watch" here, so No means watching and Yes means racing.
            if (answer != Button::Cancel) PlayLeaderboard(answer == Button::No);
        });
}

void TrackChallengeInfoPopup::PlayLeaderboard(bool isWatching) {
    // Taken once, so that the run and the level loaded for it belong to the same track.
    const std::string trackId = CareerManager::GetCachedTrackId(zoneNumber, trackNumber);
    const auto runs = GenericActivitySpinnerPopup::Wait(leader.user.username, [&](Component& listener) {
        return ZarvoNet::ReplayDownload::Download(listener, trackId, {leader.user.userId});
    });
    runs.Done(*this, [this, trackId, isWatching](const ZarvoNet::ReplayDownload::Replays& found) {
        Close();
        PlayLeaderboardMode::LoadGame(trackId, isWatching, {{leader.user.username, found.begin()->second}});
    });
    runs.Fail(*this, [](const Failure& failure) {
        Log::Warning("The leader's run is not there: " + ErrorUtil::GetDetailedMessage(failure));
        // A lost connection is told as it is. For other failures the player reads that there is no
        // run, and the details go to the log.
        GenericErrorPopup::Open()->Init(ErrorUtil::IsNoConnection(failure)
                                            ? failure
                                            : ErrorUtil::ForPlayer(Localisation::Text("Menus/Career/NoRun")));
    });
}

// --- To a neighbour

void TrackChallengeInfoPopup::SlideTo(int track) {
    // Clicks during a slide are ignored, since two slides would move the same content and change
    // the track number under each other.
    if (!isSliding) StartRoutine(Slide(track));
}

Routine TrackChallengeInfoPopup::Slide(int track) {
    constexpr float way = 60;
    constexpr double out = 0.14, in = 0.22;  // seconds
    // Towards a higher number the content leaves to the left and the next comes from the right;
    // towards a lower one it is the other way round.
    const float side = track > trackNumber ? 1 : -1;
    auto& group = *content->object().Find<CanvasGroup>();
    isSliding = true;
    // No race can be started by this button while the track number may change.
    playTrackButton->isInteractable = false;
    co_await Animate(*this)
        .Unscaled()
        .Change(*content, &Rectangle::shift, Vector2(-side * way, 0), out, Ease::QuadIn)
        .With()
        .Change(group, &CanvasGroup::alpha, 0, out);
    const Promise<> shown = ShowTrack(track);
    // Waits for success or failure alike. After a failure the former track slides back in, and the
    // lines at the end still release the button and the next slide.
    co_await Until([&] { return !shown.isPending(); });
    if (shown.isRejected()) GenericErrorPopup::Open()->Init(shown.failure());
    co_await Animate(*this)
        .Unscaled()
        .Change(*content, &Rectangle::shift, {Vector2(side * way, 0), Vector2(0)}, in, Ease::CubicOut)
        .With()
        .Change(group, &CanvasGroup::alpha, 1, out);
    playTrackButton->isInteractable = true;
    isSliding = false;
}

void TrackChallengeInfoPopup::OnClickStartRace() {
    CareerManager::StartRace(zoneNumber, trackNumber);
}
