/*
 * Breeds the genomes that the training races, and turns them into bytes and back. ChooseRacers may
 * grow the list beyond genomeCount by children, the caller writes a fitness into those it got, and
 * Select then sorts the list and cuts it. A genome without fitness is one still to be raced, which
 * decides both who is chosen and who survives.
 */
#include "game/developer/neural/Population.h"

#include "engine/data/BinaryReader.h"
#include "engine/data/BinaryWriter.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Engine::Random;

namespace {

using Genome = Population::Genome;

std::shared_ptr<Genome> MakeNew(Random& random) {
    auto genome = std::make_shared<Genome>();
    for (float& gene : genome->genes) gene = random.Float(-1, 1);
    return genome;
}

std::shared_ptr<Genome> MakeChild(const Genome& parent, Random& random) {
    constexpr int fewestMutations = 1, mostMutations = 5;
    constexpr float power = 0.1f;  // the largest change of a gene
    auto child = std::make_shared<Genome>(Genome{.genes = parent.genes});
    // Int leaves out its upper bound, hence the + 1 for up to five mutations. They may hit the
    // same gene twice and so change it by more than power.
    const int mutations = random.Int(fewestMutations, mostMutations + 1);
    for (int i = 0; i < mutations; ++i)
        child->genes[static_cast<size_t>(random.Int(0, Population::geneCount))] +=
            random.Float(-power, power);
    return child;
}

float RankOf(const std::shared_ptr<Genome>& genome) {
    return genome->fitness.value_or(std::numeric_limits<float>::infinity());
}

}  // namespace

std::vector<std::shared_ptr<Genome>> Population::ChooseRacers(size_t count, Random& random) {
    std::vector<std::shared_ptr<Genome>> chosen;
    // Only this copy loses the genomes that are taken, so nobody is chosen twice in a call.
    std::vector<std::shared_ptr<Genome>> candidates = genomes;
    const auto take = [&](size_t index) {
        auto genome = candidates[index];
        candidates.erase(candidates.begin() + static_cast<std::ptrdiff_t>(index));
        return genome;
    };
    while (chosen.size() < count) {
        const auto fresh =
            std::ranges::find_if(candidates, [](const auto& genome) { return !genome->fitness; });
        // With 96 genomes that have all raced and eight wanted, four new ones fill up the hundred
        // and four children follow, which makes 104 until Select.
        if (genomes.size() < genomeCount) {
            chosen.push_back(genomes.emplace_back(MakeNew(random)));
        } else if (fresh != candidates.end()) {
            chosen.push_back(take(static_cast<size_t>(fresh - candidates.begin())));
        } else {
            const auto parent = take(static_cast<size_t>(random.Int(0, static_cast<int>(candidates.size()))));
            chosen.push_back(genomes.emplace_back(MakeChild(*parent, random)));
        }
    }
    return chosen;
}

void Population::Select() {
    // The sort is stable, so on a tie the older genome stays ahead and the younger child is cut
    // first.
    std::ranges::stable_sort(genomes, std::ranges::greater(), RankOf);
    if (genomes.size() > genomeCount) genomes.resize(genomeCount);
}

std::string Population::Write() const {
    Engine::MemoryStream stream;
    Engine::BinaryWriter writer(stream);
    writer.Write(static_cast<int32_t>(genomes.size()));
    for (const auto& genome : genomes) {
        writer.Write(static_cast<int32_t>(geneCount));
        for (const float gene : genome->genes) writer.Write(gene);
    }
    return std::move(stream.content);
}

Population Population::Read(std::string_view bytes) {
    constexpr int32_t mostGenomes = 10000;
    Engine::MemoryStream stream{std::string(bytes)};
    Engine::BinaryReader reader(stream);
    Population population;
    const int32_t count = reader.ReadInt32();
    if (count < 0 || count > mostGenomes) throw Engine::FormatError("A wrong number of genomes");
    for (int32_t i = 0; i < count; ++i) {
        const int32_t length = reader.ReadInt32();
        // Four bytes a gene: a length beyond what is left is refused before memory is taken for
        // it. A length of 0 would leave nothing to divide by below.
        if (length < 1 || length > stream.remaining() / 4)
            throw Engine::FormatError("A genome of a wrong length");
        std::vector<float> genes(static_cast<size_t>(length));
        for (float& gene : genes) {
            gene = reader.ReadFloat();
            if (!std::isfinite(gene)) throw Engine::FormatError("A gene that is no number");
        }
        // A shorter one begins anew at its end.
        auto& genome = *population.genomes.emplace_back(std::make_shared<Genome>());
        // Of 100 genes, the first 83 come again at 100 to 182; of more than 183, the rest is
        // dropped.
        for (size_t gene = 0; gene < geneCount; ++gene) genome.genes[gene] = genes[gene % genes.size()];
    }
    return population;
}
