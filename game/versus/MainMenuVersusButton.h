#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Text.h"
#include "game/versus/MainMenuTrophies.h"
#include "game/versus/VersusMatch.h"

/// The way to versus on the main menu. While the player is in a match it shows how that stands, brings it to
/// its end, and gives him what he has won.
class MainMenuVersusButton : public Engine::Component {
public:
    enum class State {
        Locked,
        PlayNew,
        Loading,
        Waiting,  ///< for the end of a match
        Claim,    ///< a gear bag that he has won
        NoConnection
    };

    Engine::Ref<Engine::Slab> slab;
    Engine::Ref<Engine::Picture> icon;
    Engine::Ref<Engine::SceneObject> wheel;  ///< in place of the icon while it loads
    Engine::Ref<Engine::LocalisedText> label;
    Engine::Ref<Engine::Text> note;
    Engine::Ref<Engine::SceneObject> forfeitButton, highlight;
    Engine::Ref<Engine::Text> trophiesLabel;  ///< what the last match has brought, for a moment
    Engine::Ref<MainMenuTrophies> trophies;   ///< all that he has

    /// Finds out where the player stands. The main menu calls it before it enters.
    void InitState();
    /// A daily goal leads here: the button draws attention to itself, once.
    void SuggestPlaying();
    bool isUnlocked() const { return state != State::Locked; }
    bool canPlayNewRace() const { return state == State::PlayNew; }

    void OnClick();
    void OnClickForfeit();

    void OnHide() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(MainMenuVersusButton, (Engine::Component), slab, icon, wheel, label, note, forfeitButton,
                    highlight, trophiesLabel, trophies, OnClick, OnClickForfeit)

private:
    void Show(State newState);
    void ShowTimeLeft();
    /// Nobody can change the match any more.
    bool isEnding() const;
    void FollowMatch();
    void ShowOutcome();
    void Claim();
    /// Who has not signed in does so first, if only as a guest.
    void PlayNew();
    void ShowTrophies(const Challenge& mine);

    State state = State::PlayNew;
    Engine::Ref<VersusMatch> match;
    std::string shownMatch;  ///< its id; empty without one
    bool shouldHighlight = false;
    std::string toldMatch;  ///< the last one of which he has seen what it brought
};
