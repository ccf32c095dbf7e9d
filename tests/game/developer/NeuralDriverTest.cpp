/*
 * Checks the network that drives a bike, the population of genomes that is bred for it, and the
 * training mode that joins the two. A generation is choosing eight racers, giving them a fitness
 * and selecting, in that order; Race plays it without any physics. The last test trains with real
 * drivers and restarts the application in the same data folder to see what was kept.
 */
#include "engine/core/Application.h"
#include "engine/data/Stream.h"
#include "game/developer/neural/GeneticMode.h"
#include "game/developer/neural/NeuralNetwork.h"
#include "tests/TemporaryFolder.h"

#include <algorithm>
#include <cmath>
#include <set>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// Those who raced have this fitness.
std::vector<std::shared_ptr<Population::Genome>> Race(Population& population, Random& random, float fitness) {
    auto racers = population.ChooseRacers(8, random);
    // A set drops duplicates, so a size of eight proves that nobody was chosen twice.
    EXPECT_EQ(std::set(racers.begin(), racers.end()).size(), 8u);
    for (const auto& racer : racers) racer->fitness = fitness;
    // Selecting ranks by fitness, so the racers must have theirs before.
    population.Select();
    return racers;
}

}  // namespace

TEST(NeuralNetwork, TakesItsWeightsNeuronByNeuronWithTheThresholdLast) {
    NeuralNetwork network(2, 1, {2});
    // Each neuron has a weight per input and a threshold: 2 * (2 + 1) for the hidden layer and 1 *
    // (2 + 1) for the output make 9.
    ASSERT_EQ(network.weightCount(), 9u);
    network.SetWeights(std::vector<float>{1, 2, 3, 4, 5, 6, 7, 8, 9});
    network.inputs = {0.5f, -1};
    network.Evaluate();
    const auto sigmoid = [](double sum) { return 1 / (1 + std::exp(-sum)); };
    // The threshold is subtracted. With inputs 0.5 and -1 the sums are 0.5 - 2 - 3 = -4.5 and 2 -
    // 5 - 6 = -9.
    const double first = sigmoid(0.5 * 1 - 2 - 3), second = sigmoid(0.5 * 4 - 5 - 6);
    EXPECT_NEAR(network.outputs.at(0), sigmoid(first * 7 + second * 8 - 9), 1e-6);
    // 8 * 10 + 7 * 9 + 5 * 8 = 183 genes, so changing the layers changes the gene count.
    EXPECT_EQ(NeuralNetwork(9, 5, {8, 7}).weightCount(), Population::geneCount);
}

TEST(Population, GrowsToAHundredAndThenReplacesTheWorst) {
    Population population;
    Random random(1);
    for (int generation = 1; generation <= 12; ++generation)
        Race(population, random, static_cast<float>(generation));
    // Twelve generations of eight newcomers, none dropped yet.
    EXPECT_EQ(population.genomes.size(), 96u);
    // 96 + 8 = 104 is four too many. The racers with fitness 0 are the worst, so four of them go
    // and the front keeps its 12.
    const auto mixed = Race(population, random, 0);  // four new ones and four children
    EXPECT_EQ(population.genomes.size(), 100u);
    EXPECT_EQ(population.genomes.front()->fitness, 12);

    const auto children = Race(population, random, 20);
    // The list is sorted with the best first, so the eight with fitness 20 fill the first eight
    // places.
    for (size_t i = 0; i < children.size(); ++i) EXPECT_EQ(population.genomes[i]->fitness, 20);
    EXPECT_EQ(population.genomes.size(), 100u);

    // After a change of the track all race again before anybody has children.
    for (const auto& genome : population.genomes) genome->fitness.reset();
    // 12 * 8 = 96 of the 100 have raced again. Exactly four without a fitness shows that nobody
    // raced twice and no children were added.
    for (int generation = 1; generation <= 12; ++generation) Race(population, random, 1);
    EXPECT_EQ(std::ranges::count_if(population.genomes, [](const auto& genome) { return !genome->fitness; }),
              4);
}

TEST(Population, ReadsWhatItWroteAndRefusesAnythingElse) {
    Population population;
    Random random(1);
    Race(population, random, 1);
    const std::string file = population.Write();
    // Four bytes for the number of genomes, then for each of the eight a gene count of four bytes
    // and 183 genes of four bytes: 5892 in all.
    EXPECT_EQ(file.size(), 4 + 8 * (4 + 183 * 4u));
    const Population copy = Population::Read(file);
    EXPECT_EQ(copy.genomes.at(7)->genes, population.genomes.at(7)->genes);
    // Fitness is not written, so genomes that were read have to race again.
    EXPECT_FALSE(copy.genomes.at(7)->fitness);

    // The length is given because the bytes contain zeros, at which a plain string literal would
    // end.
    const std::string one("\1\0\0\0", 4), two("\2\0\0\0", 4), half("\0\0\0\x3f", 4),
        quarter("\0\0\x80\x3e", 4);
    // A genome with two genes instead of 183 is accepted, and even its last gene gets a value from
    // the file.
    EXPECT_EQ(Population::Read(one + two + half + quarter).genomes.at(0)->genes[182], 0.5f);
    const std::string huge("\xff\xff\xff\x7f", 4), noNumber("\0\0\xc0\x7f", 4);
    // Refused are a huge number of genomes, a huge number of genes, and a gene that is not a
    // number. A file that ends too early throws another error.
    for (const std::string& broken : {huge, one + huge + half, one + one + noNumber})
        EXPECT_THROW(Population::Read(broken), FormatError);
    EXPECT_THROW(Population::Read(file.substr(0, 2)), EndOfStreamError);
}

// Drivers who lean back at full throttle all fall at once and stay down, so that a generation takes seconds.
TEST(GeneticMode, GoesOnAfterARestartFromWhatItKept) {
    const TemporaryFolder folder;
    // The hidden layers take 80 + 63 = 143 genes, so the outputs start there, with seven weights
    // and a threshold each.
    constexpr size_t firstOutput = 143, genesOfOutput = 8;
    Population stunters;
    for (size_t i = 0; i < Population::genomeCount; ++i) {
        auto& genome = *stunters.genomes.emplace_back(std::make_shared<Population::Genome>());
        // Index 7 is the threshold of an output. As it is subtracted, -1 raises the sums of the
        // first and third outputs by 1.
        genome.genes[firstOutput + 7] = genome.genes[firstOutput + 2 * genesOfOutput + 7] = -1;
        // The first gene serves as a name by which a genome is known again after a restart.
        genome.genes[0] = static_cast<float>(i);
    }
    {
        // This application is gone at the end of the block, before training starts another one on
        // the same folder.
        const Application application({.dataFolder = folder.path});
        GeneticMode::savePath().WriteData(stunters.Write());
    }
    const auto train = [&](int generations) {
        Application application({.dataFolder = folder.path});
        const GeneticMode& mode = GeneticMode::Begin();
        EXPECT_EQ(mode.population.genomes.size(), Population::genomeCount);
        while (mode.generationNumber <= generations && application.clock.time < 60) application.RunFrame();
        EXPECT_EQ(mode.generationNumber, generations + 1);
        // Genomes read from the file have no fitness, so those that have one are the racers since
        // the restart: 16 after two generations, 8 after one.
        std::set<float> names;
        for (const auto& genome : mode.population.genomes)
            if (genome->fitness) names.insert(genome->genes[0]);
        return names;
    };
    const auto first = train(2);
    EXPECT_EQ(first.size(), 16u);
    EXPECT_EQ(train(1).size(), 8u);

    const Application application({.dataFolder = folder.path});
    GeneticMode::savePath().WriteData("no genomes");
    // A file that cannot be read leaves an empty population instead of stopping the mode.
    EXPECT_TRUE(GeneticMode::Begin().population.genomes.empty());
}
