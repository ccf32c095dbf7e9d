/*
 * Looks over the canvases on display and returns one line for each flaw that a player could
 * notice, such as text that is cut off, covered or not translated, or controls that cannot be
 * reached. FindFlaws() picks the canvases and sorts them from back to front. The Inspector walks
 * through each tree, notes what can be judged alone, and gathers places in `seen` and `controls`
 * in the order of drawing. Compare() then sets these places against each other, for which they
 * must be complete. Places are in canvas units, with 0 at the lower left of the screen.
 */
#include "tests/flows/Flaws.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Localisation.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CardPicture.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Text.h"
#include "engine/ui/Veil.h"
#include "game/levels/Level.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/Player.h"
#include "game/race/RaceCamera.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <tuple>
#include <typeinfo>

#include <boost/regex.hpp>

using namespace Engine;

namespace {

constexpr float tolerance = 3;  // canvas units

float OverlapX(const Rect& a, const Rect& b) {
    return std::min(a.right(), b.right()) - std::max(a.left(), b.left());
}

float OverlapY(const Rect& a, const Rect& b) {
    return std::min(a.top(), b.top()) - std::max(a.bottom(), b.bottom());
}

// Rects that do not meet give a negative size: 0 to 10 and 14 to 20 give x 14 and width -4. Used
// as a clip, such a rect crosses nothing, since its edges have changed sides.
Rect Common(const Rect& a, const Rect& b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), OverlapX(a, b), OverlapY(a, b)};
}

bool Cross(const Rect& a, const Rect& b) {
    return OverlapX(a, b) > tolerance && OverlapY(a, b) > tolerance;
}

/// The part of an icon in which there is something to see.
Rect Inner(const Rect& icon) {
    // An eighth is taken off each side: an icon of 80 units leaves the middle 60.
    constexpr float edge = 1 / 8.0f;
    return {icon.x + icon.width * edge, icon.y + icon.height * edge, icon.width * (1 - 2 * edge),
            icon.height * (1 - 2 * edge)};
}

// Not the same both ways: a is the one that covers, and b may stick out by less than 3 units in
// width and in height.
bool Covers(const Rect& a, const Rect& b) {
    return OverlapX(a, b) > b.width - tolerance && OverlapY(a, b) > b.height - tolerance;
}

std::set<std::string> WordsOf(const std::string& text) {
    // Tags, parts to be filled in and written line breaks go first, or their letters would count
    // as words. Bytes from 0x80 on are kept, so letters outside ASCII do not tear a word. "Lap 3x"
    // gives "Lap" and "x".
    const boost::regex tags(R"(<[^>]*>|\{\[[^]]*\]\}|\\n)"), others(R"([^\w\x80-\xFF]+|\d+)");
    std::istringstream words(boost::regex_replace(boost::regex_replace(text, tags, " "), others, " "));
    return {std::istream_iterator<std::string>(words), {}};
}

std::set<std::string> WordsOfLanguage(const std::string& language) {
    std::set<std::string> all;
    for (const char* folder : {"texts", "texts/tables"}) {
        std::istringstream lines(
            ReadFile(Application::Options().assetsFolder / folder / (language + ".txt")));
        for (std::string line; std::getline(lines, line);)
            if (const size_t sign = line.find(" = "); sign != line.npos)
                all.merge(WordsOf(line.substr(sign)));
    }
    return all;
}

/// Without names of the game's tracks, which are the same in all languages.
std::string WithoutTracks(std::string text) {
    static const std::string tracks =
        ReadFile(Application::Options().assetsFolder.parent_path() / "art/tracks.json");
    static const boost::regex names("\"name\": \"([^\"]+)\"");
    for (boost::sregex_iterator name(tracks.begin(), tracks.end(), names), end; name != end; ++name)
        if (const size_t place = text.find((*name)[1]); place != text.npos)
            text.erase(place, static_cast<size_t>((*name)[1].length()));
    return text;
}

/// A word that only English texts have: who reads another language finds it where code speaks for itself.
bool HasEnglishWord(const std::string& text) {
    // Worked out once for each language: the words of the English files less those of the language
    // itself. For English nothing remains, so nothing is found; a word that both languages share
    // does not count either.
    static std::map<std::string, std::set<std::string>> foreign;
    const auto [words, isNew] = foreign.try_emplace(Localisation::language());
    if (isNew)
        std::ranges::set_difference(WordsOfLanguage("English"), WordsOfLanguage(words->first),
                                    std::inserter(words->second, words->second.end()));
    return std::ranges::any_of(WordsOf(WithoutTracks(text)),
                               [&](const auto& word) { return words->second.contains(word); });
}

/// Looks at everything in the order in which it is drawn.
class Inspector {
public:
    std::vector<std::string> flaws;

    void Inspect(const Canvas& canvas) {
        constexpr Rect everywhere{-1e6f, -1e6f, 2e6f, 2e6f};
        // Set before the walk, as PlaceOf() needs it. A canvas in the world is not clipped by the
        // screen and gets a rect of two million units instead.
        viewer = canvas.viewer();
        const bool isInWorld = canvas.root().kind == Canvas::Kind::World;
        Inspect(canvas.object(), {isInWorld ? everywhere : screen, 1});
    }
    // Runs after the canvases have been inspected, since what hides a thing comes later in `seen`.
    // Hidden texts and icons are left out.
    void Compare() {
        for (const Reachable& control : controls) FindCover(control);
        for (size_t i = 0; i < seen.size(); ++i)
            if (seen[i].text && !isHidden(i))
                Compare(i);
            else if (seen[i].kind == Kind::Icon && !isHidden(i))
                CompareIcon(i);
    }
    /// Nothing lies over the bike that the player rides.
    void CompareBike(const Player& rider) {
        constexpr float radius = 0.36f;  // of a wheel, in metres
        const auto& rear = rider.snapshot.bike.rearWheel;
        const auto& front = rider.snapshot.bike.frontWheel;
        const float start = rider.level->levelData().startLinePosition();
        const Camera& camera = *rider.gameCore->raceCamera->object().Find<Camera>();
        const auto at = [&](const Vector2& place) {
            const Vector3 world(place + Vector2(start, 0), rider.object().transform.position().z);
            return Vector2(camera.WorldToScreen(world)) / scale;
        };
        // A box around both wheels, widened by a radius. The lower left corner takes the lesser of
        // each coordinate, so it holds whichever way the bike is turned.
        const Vector2 low = at(glm::min(rear.position, front.position) - radius);
        const Vector2 high = at(glm::max(rear.position, front.position) + radius);
        const Rect bike = Rect::FromEdges(low.x, low.y, high.x, high.y);
        for (const Seen& other : seen)
            if (Cross(other.place, bike)) Note(*other.object, "lies over the player's bike");
    }

private:
    struct Surroundings {
        Rect clip;
        float opacity;
    };
    enum class Kind {
        Text,
        Surface,  ///< covers what is behind it
        Veil,     ///< the same, but one still sees that there is something
        Icon      ///< covers nothing, but no text crosses its edge
    };
    struct Seen {
        SceneObject* object;
        Rect place;
        Kind kind;
        const Text* text = nullptr;
    };

    /// A control that a finger meets, whatever is drawn over it.
    struct Reachable {
        SceneObject* object;
        Vector2 middle;
        size_t index;  ///< of the first one that was seen after it
    };

    Rect PlaceOf(SceneObject& object, const Rect& part) const {
        const auto at = [&](float x, float y) {
            return Vector2(viewer->WorldToScreen(Vector3(object.transform.matrix() * Vector4(x, y, 0, 1)))) /
                   scale;
        };
        const Vector2 one = at(part.left(), part.bottom()), other = at(part.right(), part.top());
        const Vector2 low = glm::min(one, other), high = glm::max(one, other);  // it may be turned
        return Rect::FromEdges(low.x, low.y, high.x, high.y);
    }

    static std::string NameOf(const SceneObject& object) {
        std::string name = object.name;
        const SceneObject* above = object.parent();
        for (int i = 0; i < 3 && above; ++i, above = above->parent()) name = above->name + "/" + name;
        if (const Text* text = object.Find<Text>()) name += " \"" + text->text + "\"";
        return name;
    }
    void Note(const SceneObject& object, const std::string& what) {
        flaws.push_back(NameOf(object) + " " + what);
    }

    // `around` is a copy: opacity and clip that change here hold for later components and for the
    // children, not for siblings. A group or clip area thus has to stand before the graphic that
    // it affects on the same object.
    void Inspect(SceneObject& object, Surroundings around) {
        Rectangle* rectangle = object.Find<Rectangle>();
        for (const auto& component : object.components()) {
            if (!component->isEnabled() || !rectangle) continue;
            // Groups multiply, so 0.5 within 0.5 leaves 0.25, unless one ignores its parents.
            if (const auto* group = dynamic_cast<const CanvasGroup*>(component.get()))
                around.opacity = group->ignoresParents ? group->alpha : around.opacity * group->alpha;
            // Below a tenth the whole branch counts as unseen, children included.
            if (around.opacity < 0.1f) return;
            const Rect place = PlaceOf(object, rectangle->rect());
            if (dynamic_cast<const ClipArea*>(component.get())) around.clip = Common(around.clip, place);
            if (const auto* graphic = dynamic_cast<const Graphic*>(component.get()))
                Inspect(*graphic, place, around);
            if (const auto* control = dynamic_cast<const Control*>(component.get()))
                Inspect(*control, place, around.clip);
        }
        // A child with a canvas of its own has its own place in the drawing order and comes
        // through FindFlaws().
        for (const auto& child : object.children())
            if (child->isActiveItself() && !child->Find<Canvas>()) Inspect(*child, around);
    }

    void Inspect(const Graphic& graphic, const Rect& place, const Surroundings& around) {
        if (graphic.colour.a * around.opacity < 0.1f) return;
        if (const auto* text = dynamic_cast<const Text*>(&graphic)) return Inspect(*text, around.clip);
        // What a veil lifts enters `seen` at the veil's turn, and so counts as lying over
        // everything that came before it.
        if (const auto* veil = dynamic_cast<const Veil*>(&graphic))
            for (SceneObject* lifted : veil->lifted)
                if (lifted && lifted->isActive()) Inspect(*lifted, around);
        constexpr float largestIcon = 140;
        // The exact type is asked for, so pictures of derived types do not count and the cast is
        // right. Larger pictures are no icons, and texts may cross them.
        const bool isIcon = typeid(graphic) == typeid(Picture) && place.width <= largestIcon &&
                            static_cast<const Picture&>(graphic).texture;
        // Own colour and groups together: 0.9 within 0.9 makes 0.81, which is under `solid`, so it
        // is a veil and no surface. At 0.5 or less it is left out.
        const float opacity = graphic.colour.a * around.opacity;
        if (isIcon && opacity > solid && Cross(place, around.clip))
            seen.push_back({&graphic.object(), Common(place, around.clip), Kind::Icon});
        const auto* plate = dynamic_cast<const Plate*>(&graphic);
        const bool isSurface = (plate && plate->line == 0 && plate->blur == 0) ||
                               dynamic_cast<const Slab*>(&graphic) || dynamic_cast<const Panel*>(&graphic) ||
                               dynamic_cast<const CardPicture*>(&graphic);
        if (isSurface && opacity > 0.5f && Cross(place, around.clip))
            seen.push_back({&graphic.object(), Common(place, around.clip),
                            opacity > solid ? Kind::Surface : Kind::Veil});
    }

    void Inspect(const Text& text, const Rect& clip) {
        const Vector2 size = text.renderedSize();
        if (text.text.empty() || size.x < 1) return;
        const Rect room = text.rectangle().rect();
        // The text as drawn, not the room it has: 120 units in a room of 200 with alignment 0.5
        // begin 40 units in.
        const Rect place =
            PlaceOf(text.object(), {room.x + (room.width - size.x) * text.alignment.x,
                                    room.y + (room.height - size.y) * text.alignment.y, size.x, size.y});
        if (!Cross(place, clip)) return;
        // Being cut off is normal in the direction in which a list scrolls.
        const auto* scroller = text.object().FindInParents<ScrollView>();
        if ((!scroller || !scroller->isHorizontal) && OverlapX(place, clip) < place.width - tolerance)
            Note(text.object(), "is cut off at its side");
        if ((!scroller || !scroller->isVertical) && OverlapY(place, clip) < place.height - tolerance)
            Note(text.object(), "is cut off above or below");
        // Text that ends in an ellipsis or takes no tags is taken for a name: it may be too long
        // for its place and hold English words.
        const bool isName = text.fit == TextFormat::Fit::Ellipsis || !text.isRich;
        if (!isName && (size.x > room.width + tolerance || (text.wraps && size.y > room.height + tolerance)))
            Note(text.object(), "is larger than its place");
        if (!isName && HasEnglishWord(text.text)) Note(text.object(), "is English");
        if (text.text.find("{[") != std::string::npos) Note(text.object(), "lacks a part");
        if (text.wraps && BreaksWord(*text.object().Find<Text>(), room.width))
            Note(text.object(), "breaks within a word");
        seen.push_back({&text.object(), Common(place, clip), Kind::Text, &text});
    }

    // Even as small as it can become.
    static bool BreaksWord(Text& text, float room) {
        // The live text is used for measuring and put back from this copy at the end, so nothing
        // may return in between. Each word is set alone, at the least size if the text may shrink,
        // and breaks if it is wider than the room by more than 1 unit.
        const TextFormat whole = text;
        text.wraps = false;
        text.fit = TextFormat::Fit::Overflow;
        if (whole.fit == TextFormat::Fit::Shrink) text.size = std::min(text.size, text.leastSize);
        std::istringstream words(boost::regex_replace(whole.text, boost::regex("<[^>]*>"), ""));
        bool breaks = false;
        while (words >> text.text) breaks |= text.renderedSize().x > room + 1;
        static_cast<TextFormat&>(text) = whole;
        return breaks;
    }

    void Inspect(const Control& control, const Rect& place, const Rect& clip) {
        if (!control.canUse()) return;
        if (!control.object().FindInParents<ScrollView>() && !Covers(screen, place))
            Note(control.object(), "goes beyond the screen");
        if (!Cross(place, clip)) return;
        // The finger tries the middle, so a control whose middle is clipped is not tested.
        if (!clip.Contains(place.centre())) return;
        const Graphic* met = EventSystem::Find(place.centre() * scale);
        // The finger may meet a label or picture inside the control, so the way up from what was
        // met must lead to it. Otherwise something else takes the click.
        for (const SceneObject* object = met ? &met->object() : nullptr; object; object = object->parent())
            if (object == &control.object())
                return controls.push_back({&control.object(), place.centre(), seen.size()});
        Note(control.object(), "lies below " + (met ? NameOf(met->object()) : "nothing"));
    }

    // Finds what takes no clicks but hides a control all the same. The control's own parts may be
    // drawn later than itself and are passed over by climbing up to it; the first foreign surface
    // is noted.
    void FindCover(const Reachable& control) {
        for (size_t i = control.index; i < seen.size(); ++i) {
            const Seen& later = seen[i];
            if (later.kind != Kind::Surface || !later.place.Contains(control.middle)) continue;
            const SceneObject* above = later.object;
            while (above && above != control.object) above = above->parent();
            if (!above) return Note(*control.object, "cannot be seen behind " + NameOf(*later.object));
        }
    }

    // Behind a surface.
    bool isHidden(size_t index) const {
        // Asked for texts and icons. The search begins at the thing itself, so a surface would
        // hide itself.
        return std::any_of(seen.begin() + static_cast<std::ptrdiff_t>(index), seen.end(),
                           [&](const Seen& later) {
                               return later.kind == Kind::Surface && Covers(later.place, seen[index].place);
                           });
    }

    void Compare(size_t index) {
        const Seen& own = seen[index];
        // The order of drawing does not matter here: a text may lie wholly on an icon, as on a
        // badge, but not across its edge.
        for (size_t i = 0; i < seen.size(); ++i)
            if (seen[i].kind == Kind::Icon && Cross(Inner(seen[i].place), own.place) &&
                !Covers(seen[i].place, own.place) && !isHidden(i))
                Note(*own.object, "crosses " + NameOf(*seen[i].object));
        for (size_t i = index + 1; i < seen.size(); ++i)
            if (seen[i].kind != Kind::Icon && Cross(seen[i].place, own.place) &&
                !(seen[i].text && isHidden(i)))
                Note(*own.object, "lies below " + NameOf(*seen[i].object));
        if (own.text->outline > 0) return;
        // Goes back to the nearest surface under the middle of the text and judges by that one
        // alone. The test i-- > 0 ends before the unsigned index falls below 0.
        for (size_t i = index; i-- > 0;)
            if (seen[i].kind == Kind::Surface && seen[i].place.Contains(own.place.centre())) {
                if (!Covers(seen[i].place, own.place))
                    Note(*own.object, "stands out of " + NameOf(*seen[i].object));
                return;
            }
    }

    // Signs and badges lie on pictures of their own screen, and nothing of another one does.
    void CompareIcon(size_t index) {
        const Seen& own = seen[index];
        for (size_t i = index + 1; i < seen.size(); ++i)
            if ((seen[i].kind == Kind::Surface || seen[i].kind == Kind::Veil) &&
                Cross(seen[i].place, Inner(own.place)) &&
                seen[i].object->FindInParents<Canvas>() != own.object->FindInParents<Canvas>())
                Note(*own.object, "lies below " + NameOf(*seen[i].object));
    }

    static constexpr float solid = 0.85f;  // opacity
    const Camera* viewer = nullptr;
    // These three are set in the order of their declaration, and the later ones need the earlier.
    // Were the least size 1000 x 500, a screen of 3000 x 1000 pixels would give min(3, 2) = 2
    // pixels for a unit and a screen of 1500 x 500 units.
    const Vector2 pixels{Screen::width(), Screen::height()};
    const float scale = std::min(pixels.x / Canvas::leastSize.x, pixels.y / Canvas::leastSize.y);
    const Rect screen{0, 0, pixels.x / scale, pixels.y / scale};
    std::vector<Seen> seen;
    std::vector<Reachable> controls;
};

}  // namespace

std::vector<std::string> FindFlaws() {
    std::vector<Canvas*> canvases = Canvas::Shown();
    std::erase_if(canvases, [](const Canvas* canvas) {
        return !canvas->viewer() || canvas->root().kind == Canvas::Kind::Camera;
    });
    // From back to front. Canvases with equal keys keep the order of Canvas::Shown().
    std::ranges::stable_sort(canvases, {}, [](const Canvas* canvas) {
        return std::tuple(canvas->viewer()->depth, canvas->sortingLayer, canvas->drawingOrder);
    });
    // What is blurred or darkened is not looked at.
    const auto front = std::find_if(canvases.rbegin(), canvases.rend(), [](const Canvas* canvas) {
        return canvas->blurBehind > 0 || canvas->isAlone || canvas->object().FindInChildren<Veil>();
    });
    // Asked before the erasing, which makes `front` invalid.
    const bool isRaceInFront = front == canvases.rend();
    // The base() of a reverse iterator lies one behind it: with four canvases and the third found,
    // base() is the fourth, one less is the third, and the two before it are erased.
    if (!isRaceInFront) canvases.erase(canvases.begin(), front.base() - 1);
    Inspector inspector;
    for (const Canvas* canvas : canvases) inspector.Inspect(*canvas);
    inspector.Compare();
    if (isRaceInFront && HUD::isShowingGame())
        if (const GameMode* race = HUD::game().mode(); race && race->currentPlayer())
            inspector.CompareBike(*race->currentPlayer());
    return inspector.flaws;
}
