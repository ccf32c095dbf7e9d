/*
 * Measures a stretch of a stereo recording: how loud it seems, its highest sample and its pitch.
 * Each measure first takes single channels out of the interleaved samples. Loudness then filters
 * them, collects the power of overlapping blocks and averages those that are loud enough, while
 * pitch looks for the shift at which the sound is most like itself.
 */
#include "tests/engine/sound/Hearing.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int rate = Engine::SoundRecording::rate;

/// The ear is less sensitive to low tones and more to high ones. The numbers hold for 48 kHz.
void WeighAsHeard(std::vector<float>& samples) {
    struct Filter {
        std::array<double, 3> in;
        std::array<double, 2> out;
    };
    // The filters run one after the other, in place. The first leaves the lowest tones alone and
    // raises the highest about 1.58 times; the second has input weights that add up to 0, which
    // removes a constant offset.
    for (const Filter& filter : {Filter{{1.53512485958697, -2.69169618940638, 1.19839281085285},
                                        {-1.69065929318241, 0.73248077421585}},
                                 Filter{{1, -2, 1}, {-1.99004745483398, 0.99007225036621}}}) {
        std::array<double, 2> x{}, y{};
        for (float& sample : samples) {
            const double next = filter.in[0] * static_cast<double>(sample) + filter.in[1] * x[0] +
                                filter.in[2] * x[1] - filter.out[0] * y[0] - filter.out[1] * y[1];
            // The unfiltered sample has to be kept before the line below overwrites it.
            x = {static_cast<double>(sample), x[0]};
            y = {next, y[0]};
            sample = static_cast<float>(next);
        }
    }
}

// The small summand keeps the logarithm of silence finite, at about -120.7.
double ToLoudness(double power) {
    return -0.691 + 10 * std::log10(power + 1e-12);
}

double MeanAbove(const std::vector<double>& powers, double loudness) {
    double sum = 0, count = 0;
    for (const double power : powers)
        if (ToLoudness(power) > loudness) sum += power, ++count;
    return sum / std::max(count, 1.0);
}

}  // namespace

// Stops at the end of the recording, so a stretch beyond it is empty. The start must not be
// negative.
std::vector<float> Hearing::Channel(size_t channel) const {
    std::vector<float> samples;
    const auto last = std::min(static_cast<size_t>(to * rate), recording.samples.size() / 2);
    for (auto i = static_cast<size_t>(from * rate); i < last; ++i)
        samples.push_back(recording.samples[2 * i + channel]);
    return samples;
}

// Averages twice: first all blocks above -70, then those less than 10 below that mean. With half
// of the blocks at -20 and half at -50 the first mean is about -23, the limit -33, and the result
// -20.
double Hearing::loudness() const {
    constexpr size_t step = rate / 10, block = 4 * step;
    std::vector<double> powers;
    for (const size_t channel : {0, 1}) {
        std::vector<float> samples = Channel(channel);
        WeighAsHeard(samples);
        for (size_t i = 0, start = 0; start + block <= samples.size(); ++i, start += step) {
            // The first channel makes the entry and the second adds to it, so a block holds the
            // power of both.
            if (i == powers.size()) powers.push_back(0);
            for (size_t k = start; k < start + block; ++k)
                powers[i] += static_cast<double>(samples[k] * samples[k]) / block;
        }
    }
    // Silence and quiet moments do not count.
    return ToLoudness(MeanAbove(powers, ToLoudness(MeanAbove(powers, -70)) - 10));
}

float Hearing::peak() const {
    float highest = 0;
    for (const size_t channel : {0, 1})
        for (const float sample : Channel(channel)) highest = std::max(highest, std::abs(sample));
    return highest;
}

double Hearing::Pitch(double lowest, double highest) const {
    const std::vector<float> samples = Channel(0);
    const auto longest = static_cast<size_t>(rate / lowest);
    size_t best = 1;
    double most = 0;
    for (auto shift = static_cast<size_t>(rate / highest); shift <= longest; ++shift) {
        double likeness = 0;
        // The bound uses the longest shift for all shifts, so each sum has equally many products
        // and they can be compared.
        for (size_t i = 0; i + longest < samples.size(); i += 4)
            likeness += static_cast<double>(samples[i] * samples[i + shift]);
        // A sound that repeats after 100 samples does so after 200 as well. Only a greater
        // likeness replaces the best, so of equal ones the shortest shift wins.
        if (likeness > most) most = likeness, best = shift;
    }
    return static_cast<double>(rate) / static_cast<double>(best);
}
