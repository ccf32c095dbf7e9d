#pragma once

#include "engine/core/Routine.h"
#include "engine/data/Describe.h"
#include "game/foundation/CachedImage.h"

#include <string>

namespace Engine {
class Picture;
}

namespace ZarvoNet {

/// Shows the flag of a nation on the Picture beside it.
class CountryFlag : public Engine::Component {
public:
    /// Which side of the picture stays as it is; the other one follows from the flag's shape.
    enum class Aspect { BasedOnHeight, BasedOnWidth };
    BOOST_DESCRIBE_NESTED_ENUM(Aspect, BasedOnHeight, BasedOnWidth)

    Aspect aspect = Aspect::BasedOnHeight;

    /// The nation's id, such as SE; an empty one shows nothing.
    const std::string& nation() const { return nationId; }
    void SetNation(const std::string& id);

    /// The picture of a flag, which the back end has.
    static CachedImage ImageOf(const std::string& nation);

    void OnShow() override;

    ENGINE_DESCRIBE(CountryFlag, (Engine::Component), aspect, SetNation)

private:
    Engine::Picture& picture() const;
    Engine::Routine Load();

    std::string nationId;
};

}  // namespace ZarvoNet
