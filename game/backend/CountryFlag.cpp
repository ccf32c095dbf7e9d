/*
 * Loads a nation's flag through a cached image and fits the Picture on the same object to its
 * shape. SetNation clears the old flag and OnShow starts the loading routine, which tries again
 * until it succeeds or is stopped. A nation set while the component is inactive is loaded once it
 * is shown.
 */
#include "game/backend/CountryFlag.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/GamePaths.h"
#include "game/backend/ZNRequestHandler.h"
#include "game/foundation/PathUtil.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace ZarvoNet {

ENGINE_TYPE(CountryFlag)

CachedImage CountryFlag::ImageOf(const std::string& nation) {
    const std::string file = boost::algorithm::to_lower_copy(Utils::PathUtil::FileNameOf(nation)) + ".png";
    // Thirty days, 2,592,000 seconds.
    constexpr float cacheSeconds = 30 * 24 * 60 * 60;
    return {ZNRequestHandler::GetUrlFromServletPath("/flags/png250px/" + file),
            GamePaths::flagsPath().WithFileName(file), cacheSeconds};
}

Engine::Picture& CountryFlag::picture() const {
    return object().FindOrAdd<Engine::Picture>();
}

void CountryFlag::SetNation(const std::string& id) {
    // Setting the same nation again keeps the flag, or the loading that is under way.
    if (id == nationId) return;
    nationId = id;
    // Stopped before the id is put to use, so that a late answer for the former nation cannot show
    // its flag.
    StopRoutines();
    // Uses Find rather than picture(), which would add a Picture just to clear it.
    if (auto* shown = object().Find<Engine::Picture>()) shown->texture = nullptr;
    if (isActive()) OnShow();
}

void CountryFlag::OnShow() {
    if (!nationId.empty()) StartRoutine(Load());
}

Engine::Routine CountryFlag::Load() {
    for (;;) {
        const auto loading = ImageOf(nationId).GetTexture2D(*this);
        try {
            const auto flag = co_await loading;
            Engine::Picture& shown = picture();
            shown.texture = flag;
            shown.colour = Engine::Colour::white;
            const auto& image = flag->image();
            const float shape = static_cast<float>(image.width()) / static_cast<float>(image.height());
            Engine::Rectangle& place = shown.rectangle();
            // A flag of 250 by 125 has the shape 2: a height of 40 gives a width of 80, while a
            // width of 100 gives a height of 50.
            if (aspect == Aspect::BasedOnHeight)
                place.SetWidth(place.size().y * shape);
            else
                place.SetHeight(place.size().x / shape);
            co_return;
        } catch (const Engine::Rejection& rejection) {
            Engine::Log::Warning("There is no flag of " + nationId + ": " + rejection.failure.message);
        }
        // The wait stands outside the handler because C++ allows no co_await inside a catch block.
        // Unscaled time is used, so a changed game speed does not alter the pause.
        co_await Engine::UnscaledSeconds(10);
    }
}

}  // namespace ZarvoNet
