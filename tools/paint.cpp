// ./tool paint [FOLDER]: puts every colour and every decal on every part of a bike and every garment that can
// wear it, and names what nobody would see there. Fails when there is anything. Bikes are as muddy as they
// get. The folder gets a picture of each fault.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/draw/Camera.h"
#include "game/economy/BikePaint.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/Catalogues.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/showroom/BikePartIconRenderer.h"
#include "game/showroom/GearIconRenderer.h"
#include "tools/Tool.h"
#include "tools/Wait.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <set>

using namespace Engine;

namespace {

// Where the eye sees a colour: equal distances look alike, from black to white it is 100.
Vector3 SeenAs(const Image::Pixel& pixel) {
    // Undoes the gamma of the picture, since the sums below need linear light. Together they give
    // Oklab, times 100: x is the lightness, y and z are the hue and its strength. For white l, m
    // and s are all 1, which makes (100, 0, 0).
    const auto light = [&](size_t channel) {
        return std::pow(static_cast<float>(pixel[channel]) / 255, 2.2f);
    };
    const float l = std::cbrt(0.4122f * light(0) + 0.5363f * light(1) + 0.0514f * light(2)),
                m = std::cbrt(0.2119f * light(0) + 0.6807f * light(1) + 0.1074f * light(2)),
                s = std::cbrt(0.0883f * light(0) + 0.2817f * light(1) + 0.6300f * light(2));
    return 100.0f * Vector3(0.2105f * l + 0.7936f * m - 0.0041f * s, 1.9780f * l - 2.4286f * m + 0.4506f * s,
                            0.0259f * l + 0.7828f * m - 0.8087f * s);
}

// How many pixels of a thing look different.
int CountChanges(const Image& before, const Image& after) {
    // White against a grey of 237 is about 5.2 apart and counts; against 238 it is 4.9 and does
    // not.
    constexpr float visible = 5;
    int count = 0;
    // Pixels that are at most half opaque in the first picture are background and are left out.
    // Both pictures need the same size, as one index serves for both.
    for (size_t i = 0; i < before.data().size(); ++i)
        if (before.data()[i][3] > 128)
            count += glm::distance(SeenAs(before.data()[i]), SeenAs(after.data()[i])) > visible;
    return count;
}

// The picture that is on its way.
Image Take(const Promise<IconStudio::Icon>& film) {
    constexpr int size = 256;
    // Only one picture may be on its way at a time: the camera is found by being the first that
    // draws into a texture, not through the promise.
    WaitFor("a picture", [&] { return !film.isPending(); });
    Camera& camera = *Camera::IntoTextures().front();
    Image picture = camera.TakePicture(size, size);
    // Gone at once, or the next call could find this camera at the front and take the old picture
    // again.
    camera.object().RemoveNow();
    return picture;
}

// Keeps the tally over all comparisons, of gear and parts alike, until Report sums it up.
class Inspection {
public:
    // Null means that no pictures are wanted; it is replaced because a path cannot be made from a
    // null pointer.
    explicit Inspection(const char* newFolder) : folder(newFolder ? newFolder : "") {}

    void Compare(const std::string& name, const Image& before, const Image& after) {
        constexpr int least = 100;  // pixels: on a card a spot of 10 by 10
        const int changes = CountChanges(before, after);
        ++compared;
        // Kept for good looks too, so the report tells how close the faintest came to the limit.
        // Pairs compare by count first and then by name; the start value is above the 65536 pixels
        // of a picture.
        faintest = std::min(faintest, std::pair(changes, name));
        // Exactly 100 pixels still pass.
        if (changes >= least) return;
        ++faults;
        std::printf("%s: %d pixels\n", name.c_str(), changes);
        if (!folder.empty()) ReplaceFile(folder / (name + ".png"), after.ToPng());
    }
    /// Whether all can be seen.
    bool Report() const {
        std::printf("%d looks, %d that nobody would see; the faintest is %s with %d pixels\n", compared,
                    faults, faintest.second.c_str(), faintest.first);
        return faults == 0;
    }

private:
    std::filesystem::path folder;
    int compared = 0, faults = 0;
    std::pair<int, std::string> faintest{1 << 30, ""};
};

// The two ends of what players can choose, by lightness alone. A surface that does not show
// between these two is hidden or too small. The list must not be empty, as its elements are
// dereferenced.
const ItemColor& Extreme(bool isBrightest) {
    const auto brightness = [](const ItemColor& color) { return SeenAs(color.color.ToBytes()).x; };
    const auto [darkest, brightest] =
        std::ranges::minmax_element(ItemColorManager::allColors(), {}, brightness);
    return isBrightest ? *brightest : *darkest;
}

Image Film(const BikePart& look) {
    return Take(BikePartIconRenderer::RenderIcon(look, BikePartIconRenderer::Size::Small));
}

// The two pictures differ in a single surface, so the changed pixels are those where that surface
// is in view.
void InspectColors(Inspection& inspection, const BikePart& part) {
    for (size_t i = 0; i < BikePaint::CountColors(part.type); ++i) {
        BikePart dark = part, bright = part;
        dark.surfaces[i].baseColor = Extreme(false).color;
        bright.surfaces[i].baseColor = Extreme(true).color;
        inspection.Compare(part.id + " colour " + std::to_string(i + 1), Film(dark), Film(bright));
    }
}

void InspectDecals(Inspection& inspection, const BikePart& part) {
    const Image plain = Film(part);
    std::set<std::string> seen;  // those for other tiers have the same pictures
    for (const BikePartDecal& decal : BikePartManager::allPartDecals()) {
        // Fits comes first: a decal that does not fit must not mark its picture as seen, or a
        // later one with the same picture that does fit would be skipped.
        if (!BikePaint::Fits(decal, part) || !seen.insert(decal.textures[0]).second) continue;
        // A fresh copy for each decal, so that it is compared with the plain part and not with the
        // decal before it.
        BikePart worn = part;
        worn.SetDecal(decal);
        inspection.Compare(part.id + ' ' + part.surfaces[0].baseColor.ToText() + ' ' + decal.brand, plain,
                           Film(worn));
    }
}

// In its own colour, and in all that players can have.
void InspectParts(Inspection& inspection) {
    // The highest value in the catalogue goes onto all parts, as a look that shows through the
    // most mud will do for less.
    const float muddiest = std::ranges::max(BikePartManager::allParts(), {}, &BikePart::dirtiness).dirtiness;
    std::set<std::string> seen;  // many parts look the same but for their colours
    for (BikePart part : BikePartManager::allParts()) {
        if (BikePaint::CountColors(part.type) == 0) continue;
        part.SetDecal({});
        part.dirtiness = muddiest;
        // The set holds two kinds of keys: the mesh alone, for the test of the surfaces, and below
        // the mesh with a colour, for the decals. Each is looked at once, however many parts share
        // it.
        if (seen.insert(part.meshes[0]).second) InspectColors(inspection, part);
        // Its own colour is noted before the loop below paints over the surfaces.
        std::vector<Colour> colours{part.surfaces[0].baseColor};
        for (const ItemColor& color : ItemColorManager::allColors()) colours.push_back(color.color);
        for (const Colour& colour : colours) {
            // All surfaces get the same colour, so wherever a decal lies it has to stand out from
            // that one.
            for (BikePart::Surface& surface : part.surfaces) surface.baseColor = colour;
            if (seen.insert(part.meshes[0] + colour.ToText()).second) InspectDecals(inspection, part);
        }
    }
}

void InspectGear(Inspection& inspection) {
    for (const RiderGearSet* set : RiderGearManager::GetAllRiderEquippableSets())
        for (size_t i = 0; i < RiderGearManager::garments().size(); ++i)
            for (const bool isSecond : {false, true}) {
                // The index i picks both the garment and its part in the skin, so the two have to
                // be in the same order, with no more garments than the six parts.
                SkinVariation skin{.skinBase = set->id, .parts = {6, SkinVariation::Part()}};
                // Changes one colour of the shared skin and leaves the rest, so the two pictures
                // differ in nothing else.
                const auto film = [&](bool isBright) {
                    (isSecond ? skin.parts[i].secondaryColor : skin.parts[i].primaryColor) =
                        Extreme(isBright).id;
                    return Take(GearIconRenderer::RenderIcon(skin));
                };
                const Image dark = film(false);
                inspection.Compare(set->id + ' ' + NameOf(RiderGearManager::garments()[i]) + " colour " +
                                       (isSecond ? '2' : '1'),
                                   dark, film(true));
            }
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 0, 1);
    Log::SetQuiet(true);
    Application application;
    const auto loading = Catalogues::Load(application.helper());
    // The lists of gear, parts and colours are read right after this, so the tables have to be
    // there first.
    WaitFor("the design tables", [&] { return loading.isResolved(); });
    Inspection inspection(argumentCount > 1 ? arguments[1] : nullptr);
    InspectGear(inspection);
    InspectParts(inspection);
    return inspection.Report() ? 0 : 1;
}
