/*
 * Builds the result page after a race: title and medal, the board of times, the track's challenges
 * and the tiles of what was paid. Initialize makes all rows and tiles from templates and adds them
 * to their parents without removing older ones, so it is meant to run once for each page. OnShow
 * later animates the medals and whatever tiles are there by then.
 */
#include "game/career/EndRaceResultPage.h"

#include "engine/data/Localisation.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "game/career/TrackChallengeInfo.h"
#include "game/economy/CareerManager.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/menus/ProfilePicture.h"
#include "game/missions/MissionManager.h"
#include "game/play/RaceResult.h"
#include "game/showroom/ThingPicture.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(EndRaceResultPage)

namespace {

// The board never has more rows than this, which keeps the index into the helmet colours within
// the table.
constexpr int mostRacers = 8;
constexpr const char* helmets[mostRacers] = {"red",   "rare",    "epic", "common",
                                             "flame", "scrappy", "dust", "lagoonLip"};
constexpr float usualRacers = 5;

void Write(const SceneObject& object, std::string_view part, const std::string& text) {
    object.FindChild(part)->Find<Text>()->text = text;
}

// The coin is grey until it is earned.
std::string PayOf(const Reward& reward, bool isDone) {
    // The word goes inside the tag, right behind the sprite's name: "currency soft" becomes
    // "currency soft grey". A text without that coin stays as it is.
    constexpr std::string_view coin = "<sprite name=currency soft";
    std::string pay = reward.ToStringWithSprites();
    if (const size_t at = pay.find(coin); !isDone && at != pay.npos) pay.insert(at + coin.size(), " grey");
    return pay;
}

}  // namespace

void EndRaceResultPage::Initialize(const CareerMode& mode, const UserTrackResult& results, int placement,
                                   const CareerMode::Payment& payment,
                                   const std::vector<const TrackChallenge*>& completed) {
    // The placement counts from 0, the title from 1.
    title->text = RaceResult::TitleOf(placement + 1);
    constexpr float behindMedal = 272, behindArrow = 168;
    title->rectangle().SetPosition(
        {placement < 3 ? behindMedal : behindArrow, title->rectangle().position().y});
    trackName->text = mode.levelMeta->name;
    // A placement beyond the last child matches none and leaves all medals hidden.
    for (int i = 0; i < static_cast<int>(medals->children().size()); ++i)
        medals->children()[static_cast<size_t>(i)]->SetActive(i == placement);
    FillBoard(results);
    FillChallenges(mode, completed);
    FillRewards(payment, mode.isBoss);
}

// The medal and what the race has paid drop into their places.
void EndRaceResultPage::OnShow() {
    constexpr double seconds = 0.26;
    std::vector<SceneObject*> dropping{&*medals};
    for (const auto& tile : rewards->children()) dropping.push_back(&*tile);
    for (SceneObject* object : dropping)
        Animate(*this).Unscaled().Scale(*object, {1.6f, 1}, seconds, Ease::BounceOut);
}

void EndRaceResultPage::FillBoard(const UserTrackResult& results) const {
    constexpr float rowHeight = 80, edges = 32;
    const auto own = std::ranges::find(results.players, UserTrackResult::PlayerType::Player,
                                       &UserTrackResult::Player::type);
    // More than usually race stand closer together, fewer have more room.
    const int count = std::min(static_cast<int>(results.players.size()), mostRacers);
    const auto racers = static_cast<float>(count);
    // Three racers stand 100 apart at full size on a board 332 high. Eight stand 80 apart, scaled
    // by 5 / 8 = 0.625, so that their 640 take up 400 and fit the 432 that five would need.
    const float distance = racers < usualRacers ? 1.25f * rowHeight : rowHeight;
    scores->transform.SetLocalScale(Vector3(std::min(1.0f, usualRacers / racers)));
    scores->parent()->Find<Rectangle>()->SetHeight(edges + distance * std::min(racers, usualRacers));
    for (int i = 0; i < count; ++i) {
        const UserTrackResult::Player& racer = results.players[static_cast<size_t>(i)];
        const bool isOwn = &racer == &*own;
        SceneObject& line = (isOwn ? ownRow : row)->Instantiate(&*scores);
        // The shift centres the first row in its wider slot: at a distance of 100 the rows lie at
        // -10, -110 and -210, at 80 they begin at 0.
        line.Find<Rectangle>()->SetPosition(
            {0, (rowHeight - distance) / 2 - distance * static_cast<float>(i)});
        if (isOwn)
            line.FindDescendant("Avatar")->Find<ProfilePicture>()->LoadAvatar();
        else
            line.FindChild("Helmet")->Find<Plate>()->colour = Style::ColourOf(helmets[i]);
        Write(line, "Place", std::to_string(i + 1));
        Write(line, "Name", racer.username);
        Write(line, "Time", Utils::RaceTimeUtil::FormatTime(static_cast<double>(racer.time)));
        // Gaps are measured against the player's own time, so his own row has none.
        if (!isOwn) Write(line, "Gap", Utils::RaceTimeUtil::FormatTimeDiff(racer.time, own->time));
    }
}

void EndRaceResultPage::FillChallenges(const CareerMode& mode,
                                       const std::vector<const TrackChallenge*>& completed) const {
    constexpr float distance = 74;
    const auto* track =
        MissionManager::careerChallenges().GetTrack(mode.currentPlayingZoneNumber, mode.zoneTrackNumber);
    if (!track) return;
    const auto reward = CareerManager::GetChallengeReward(mode.currentPlayingZoneNumber);
    float y = 0;
    for (const auto& challenge : track->challenges) {
        // Those completed in this race count as done even if the manager doesn't report them yet.
        const bool isNew = std::ranges::count(completed, challenge.get()) > 0;
        const bool isDone = isNew || MissionManager::IsCompleted(*challenge);
        SceneObject& line = challengeRow->Instantiate(&*challengeRows);
        line.Find<Rectangle>()->SetPosition({0, y});
        y -= distance;
        TrackChallengeInfo& info = *line.Find<TrackChallengeInfo>();
        // The pay appears in colour for a challenge just completed and in grey for an open one.
        // One done in an earlier race shows none, as this race didn't pay for it.
        info.Show(*challenge, isDone, reward && (isNew || !isDone) ? PayOf(*reward, isDone) : "");
        info.description->colour = info.reward->colour = Style::ColourOf(isDone ? "ink" : "dust");
    }
}

// Up to three tiles fill the room below the challenges. More share it, or go on to the left where it is free.
void EndRaceResultPage::FillRewards(const CareerMode::Payment& payment, bool isLeftFree) const {
    constexpr float room = 512, gap = 16;
    constexpr size_t usualTiles = 3;
    // A copy, because the experience gained is written into it to get a tile of its own.
    Reward reward = payment.reward;
    reward.xp = static_cast<int>(payment.xpProgress.xpGained);
    const std::vector<Thing> things = Thing::Of(reward);
    const size_t more = things.size() > usualTiles ? things.size() - usualTiles : 0;
    // Up to three tiles stand 176 apart and are 160 wide. Five share the room at 105.6 each, or,
    // where the left is free, keep 176 and start at -352, so that the last three stand in the
    // usual places.
    const float distance = (room + gap) / static_cast<float>(usualTiles + (isLeftFree ? 0 : more));
    const float start = isLeftFree ? -distance * static_cast<float>(more) : 0;
    for (size_t i = 0; i < things.size(); ++i) {
        const Thing& thing = things[i];
        SceneObject& tile = rewardTile->Instantiate(&*rewards);
        tile.Find<Rectangle>()->SetPosition({start + distance * static_cast<float>(i), 0});
        tile.Find<Rectangle>()->SetWidth(distance - gap);
        ThingPicture& picture = *tile.Find<ThingPicture>();
        picture.Show(thing);
        if (!thing.isItem()) {
            picture.ground->colour = Style::ColourOf("inkPlate");
            picture.ground->lowerColour.reset();
        }
        // An item shows its name and no amount. Anything else shows the amount, with a label
        // looked up by its id.
        Write(tile, "Amount", thing.isItem() ? "" : "+" + std::to_string(thing.amount));
        Write(tile, "Label", thing.isItem() ? thing.name() : Localisation::Text("Menus/EndRace/" + thing.id));
    }
}
