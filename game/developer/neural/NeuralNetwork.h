#pragma once

#include <span>
#include <vector>

/// A feed-forward network of sigmoid neurons. Write `inputs`, call Evaluate, read `outputs`.
class NeuralNetwork {
public:
    /// All weights are 0 until they are set.
    NeuralNetwork(size_t inputCount, size_t outputCount, const std::vector<size_t>& hiddenCounts);

    std::vector<float> inputs;
    std::vector<float> outputs;  ///< each from 0 to 1

    /// How many values SetWeights needs.
    size_t weightCount() const;
    /// Layer by layer and neuron by neuron: one weight for each input, then the threshold.
    void SetWeights(std::span<const float> weights);
    void Evaluate();

private:
    struct Neuron {
        std::vector<float> weights;
        float threshold = 0;

        float Evaluate(const std::vector<float>& inputs) const;
    };
    using NeuronLayer = std::vector<Neuron>;

    std::vector<NeuronLayer> layers;  ///< the last one gives the outputs
    std::vector<float> signals;       ///< between two layers
};
