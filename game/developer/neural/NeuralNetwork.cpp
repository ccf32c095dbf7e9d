/*
 * Builds the layers once, fills them from a flat list of weights, and carries the inputs through
 * them layer by layer. The layers take their sizes from the constructor, and the weights and
 * inputs given later must fit those.
 */
#include "game/developer/neural/NeuralNetwork.h"

#include <cmath>

NeuralNetwork::NeuralNetwork(size_t inputCount, size_t outputCount, const std::vector<size_t>& hiddenCounts)
    : inputs(inputCount), outputs(outputCount) {
    const auto addLayer = [&](size_t count) {
        const size_t signalCount = layers.empty() ? inputCount : layers.back().size();
        layers.emplace_back(count, Neuron{.weights = std::vector<float>(signalCount)});
    };
    for (const size_t count : hiddenCounts) addLayer(count);
    addLayer(outputCount);
}

size_t NeuralNetwork::weightCount() const {
    size_t count = 0;
    // Two inputs and three neurons make 3 * (2 + 1) = 9, the 1 being the threshold.
    for (const NeuronLayer& layer : layers) count += layer.size() * (layer.front().weights.size() + 1);
    return count;
}

void NeuralNetwork::SetWeights(std::span<const float> weights) {
    auto next = weights.begin();
    for (NeuronLayer& layer : layers)
        for (Neuron& neuron : layer) {
            for (float& weight : neuron.weights) weight = *next++;
            neuron.threshold = *next++;
        }
}

void NeuralNetwork::Evaluate() {
    outputs = inputs;
    for (const NeuronLayer& layer : layers) {
        // What the layer before gave becomes the input of this one; swapping reuses the memory of
        // both lists.
        signals.swap(outputs);
        outputs.clear();
        for (const Neuron& neuron : layer) outputs.push_back(neuron.Evaluate(signals));
    }
}

float NeuralNetwork::Neuron::Evaluate(const std::vector<float>& inputs) const {
    float sum = -threshold;
    for (size_t i = 0; i < inputs.size(); ++i) sum += inputs[i] * weights[i];
    // A sum of 0, where the weighted inputs just reach the threshold, gives 0.5.
    return 1 / (1 + std::exp(-sum));
}
