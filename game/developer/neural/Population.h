#pragma once

#include "engine/core/Random.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Neural drivers that compete for survival: who rides badly is dropped, and the others have children that
/// differ from them a little.
class Population {
public:
    static constexpr size_t geneCount = 183;
    static constexpr size_t genomeCount = 100;  ///< that survive

    struct Genome {
        std::array<float, geneCount> genes{};
        std::optional<float> fitness;  ///< none until it has raced on the current track
    };

    /// Best first once Select has been called; those who have not raced stand before all.
    std::vector<std::shared_ptr<Genome>> genomes;

    /// Different ones for the next race: new ones as long as there are too few, then those who have not
    /// raced, then children.
    std::vector<std::shared_ptr<Genome>> ChooseRacers(size_t count, Engine::Random& random);
    /// Keeps the best.
    void Select();

    /// Keeps no fitness.
    std::string Write() const;
    /// Raises an Engine::FormatError or an Engine::EndOfStreamError when these are no genomes.
    static Population Read(std::string_view bytes);
};
