#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Template.h"
#include "engine/data/TypeName.h"
#include "engine/ui/Pointer.h"
#include "game/menus/GameScreen.h"
#include "game/menus/PopupCanvas.h"

#include <functional>
#include <memory>
#include <string>

template <class T = void>
class Popup;

/// A panel over everything else, which cannot be used until the popup is closed. Any number can be open, each
/// over those that were opened before it.
template <>
class Popup<void> : public GameScreen, public Engine::BackTarget {
public:
    std::function<void()> onClose;  ///< once, when it is no longer seen
    Engine::Ref<PopupCanvas> canvas;
    bool blurBackground = true;
    std::string sound = "popup";  ///< with which it comes

    /// The uppermost one; none when there is none. A new popup shows, and is the current one, from the end of
    /// the frame on.
    static Popup* current();
    /// Also true while one is about to show.
    static bool isShowingPopup();
    /// Whether one may come that the player did not ask for: he is in a menu, and nothing lies over that or
    /// is about to.
    static bool canComeUnasked();
    /// Removes all at once, without a word to anybody.
    static void DestroyAll();

    /// Only needed after Hide.
    void Show();
    void Close() { Leave(true); }
    /// Closes it, but keeps it for the next Show.
    void Hide() { Leave(false); }
    /// Its way back: the back key, and the button that stands for it.
    virtual void OnClickBack() { Close(); }

    void OnBack() override { OnClickBack(); }
    void OnRemove() override;

    ENGINE_DESCRIBE(Popup, (GameScreen), blurBackground, sound, Close, OnClickBack)

protected:
    static Popup* OpenFrom(const std::string& name, std::shared_ptr<Engine::Template> source);

private:
    enum class State { Opening, Open, Closed };

    Engine::Routine Begin();
    Engine::Routine PlayOpening();
    Engine::Routine PlayClosing(bool shouldDestroy);
    Engine::Routine PlayState(std::string state, float backgroundAtEnd);
    void Leave(bool shouldDestroy);
    void SetInUse(bool isInUse);
    void End(bool shouldDestroy);

    State state = State::Opening;
};

/// What every popup derives from: `class HelpPopup : public Popup<HelpPopup>`. Its template is
/// "Menu/Popups/HelpPopup", which begins with "Interface/Popup".
///
///     HelpPopup::Open()->Init(topic);  // Init comes before BeforeEnter
template <class T>
class Popup : public Popup<> {
public:
    /// From another template than its own, if one is given. None when there is no template.
    static T* Open(std::shared_ptr<Engine::Template> source = nullptr) {
        return static_cast<T*>(OpenFrom(Engine::ShortTypeName<T>(), std::move(source)));
    }

    ENGINE_DESCRIBE(Popup, (Popup<>))
};
