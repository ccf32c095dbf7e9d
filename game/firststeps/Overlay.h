#pragma once

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "engine/ui/Veil.h"
#include "game/menus/GameScreen.h"
#include "game/services/GameABTests.h"

/// The tutorials. Each has its steps behind it in the player's record, and speaks through one Overlay.
namespace Onboarding {

enum class AnchorPresets {
    TopLeft,
    TopCenter,
    TopRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    BottomLeft,
    BottomCenter,
    BottomRight
};

/// Tutorials are switched off for this player.
bool skipOnboarding();
/// They show where to press, and say next to nothing.
bool isSimpleOnboarding();

/// The crew chief, who explains the game: he says something in a speech bubble, points at a control, and can
/// keep the player from pressing anything else.
///
///     Overlay::Show().ShowText(text).SetPosition(AnchorPresets::BottomCenter, {0, 40}).BlockScreen()
///         .CloneOnTop(button).ShowArrow(button, 0, {-90, 0});
///
/// A step is over when the player has used what it is about or can press it no more, or when the screen
/// below it goes. Until then the back key leads nowhere: the chief would go on pointing at what is gone.
///
/// It exists only while it shows. A step that begins while the last one fades takes over what that one left,
/// so it says all that it needs and hides what it does not want.
class Overlay : public Engine::Component, public Engine::BackTarget {
public:
    static constexpr std::string_view templatePath = "Menu/OnboardingOverlay";

    Engine::Ref<Engine::Canvas> canvas;
    Engine::Ref<Engine::CanvasGroup> group;
    Engine::Ref<Engine::Rectangle> agentPanel;    ///< the presenter with his speech bubble
    Engine::Ref<Engine::Rectangle> bubble, tail;  ///< the tail leads to who speaks
    Engine::Ref<Engine::Text> label;
    Engine::Ref<Engine::Rectangle> briefPanel, briefBubble;  ///< in their place, see SpeakBriefly
    Engine::Ref<Engine::Text> briefLabel;
    Engine::Ref<Engine::Rectangle> briefSkip;  ///< the way out of all tutorials, on its edge
    Engine::Ref<Engine::Veil> background;      ///< keeps all presses away while it is active
    Engine::Ref<Engine::Rectangle> arrow;      ///< its right end is the tip
    Engine::Ref<Engine::SceneObject> leftAvatar, rightAvatar;
    Engine::Ref<Engine::Control> button;  ///< "NEXT"
    Engine::Ref<Engine::Text> buttonText;
    Engine::Ref<Engine::SceneObject> loneSkip;  ///< the way out of all tutorials, while there is no bubble

    std::function<void()> onEnd;  ///< once, when this step is over, however that came about

    static Overlay& Show();
    static void Hide();
    /// Lets a ring breathe around the control that an object is or has.
    static void HighlightButton(Engine::SceneObject* control, bool highlight);

    /// Short tutorials leave the bubble out, unless it holds a button.
    Overlay& ShowText(std::string text);
    Overlay& ShowTextForceVerbose(std::string text);
    Overlay& HideText();
    /// Places the presenter with his bubble. He stands on the lower edge of the screen, at the right on its
    /// right side; only what he says moves up.
    Overlay& SetPosition(AnchorPresets anchor, const Engine::Vector2& position);
    Overlay& ShowRightAvatar(bool right);
    /// Says what the last text was beside a small picture of himself, for screens that are full: the strips
    /// above and below their panels are 136 units high, which is three lines.
    Overlay& SpeakBriefly(AnchorPresets anchor, const Engine::Vector2& position, float width);
    /// The same in a race that goes on: below the bikes, beside what tells how to drive.
    Overlay& SpeakInRace();
    /// Where the way out of all lessons stands while no bubble holds it; (1, 1) is the upper right corner.
    Overlay& PlaceSkip(const Engine::Vector2& corner, const Engine::Vector2& position);

    /// Points at an object and follows it. At 0 degrees the arrow points to the right; the offset leads from
    /// the middle of the target to the tip, in canvas units.
    Overlay& ShowArrow(Engine::SceneObject& target, float angle, const Engine::Vector2& offset);
    /// The same with the tip at a share of the target's rectangle: (0, 0) is its upper left corner.
    Overlay& ShowArrowAtRelativeOffset(Engine::SceneObject& target, float angle,
                                       const Engine::Vector2& relativeOffset);
    Overlay& HideArrow();
    /// What he points at, where keys begin; none without an arrow.
    Engine::SceneObject* target() const { return arrowTarget ? &arrowTarget->object() : nullptr; }

    Overlay& BlockScreen();
    Overlay& UnblockScreen();
    /// Lifts a control above what blocks the screen: it is seen and can be pressed as before.
    Overlay& CloneOnTop(Engine::SceneObject& original, bool highlight = false);
    Overlay& ClearClones();

    Overlay& ShowButton(std::string text, std::function<void()> action);
    Overlay& HideButton();
    void HideAfterSeconds(float seconds);

    void OnCreate() override;
    void OnRemove() override;
    void OnLateFrame() override;
    void OnBack() override {}
    void OnButtonClicked();
    /// Asks whether he wants to do without all that the crew chief still has to say and to give.
    void OnClickSkip();
    /// Ends all tutorials for good.
    static void OnClickSkipOnboarding();

    ENGINE_DESCRIBE(Overlay, (Engine::Component), canvas, group, agentPanel, bubble, tail, label, briefPanel,
                    briefBubble, briefLabel, briefSkip, background, arrow, leftAvatar, rightAvatar, button,
                    buttonText, loneSkip, OnButtonClicked, OnClickSkip)

private:
    void FindPlace();
    void EndStep();
    void OnUse(const Engine::Control& control);
    /// Whether the step speaks of a control; without anything to press it speaks of all.
    bool IsAbout(const Engine::SceneObject& control) const;
    Overlay& PointAt(Engine::SceneObject& target, float angle);
    void SetTarget(Engine::Rectangle* target);

    std::function<void()> buttonAction;
    std::optional<Engine::Animation> fadeOut;
    Engine::Ref<Engine::Rectangle> arrowTarget;
    Engine::Ref<Engine::KeyHint> keyHint;  ///< of the control that he points at
    bool wasFirst = false;                 ///< what it said before
    Engine::Vector2 arrowOffset{0, 0};
    bool useRelativeArrowOffset = false;
    Engine::Ref<GameScreen> screen;           ///< on which he stands
    uint64_t firstFrame = 0;                  ///< of the step
    std::shared_ptr<const void> offersPause;  ///< who listens to him is left alone
};

}  // namespace Onboarding
