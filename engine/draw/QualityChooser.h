#pragma once

#include <cstddef>
#include <vector>

namespace Engine {

/// How much work goes into a picture of the world. Canvases over it are always drawn sharp.
struct Quality {
    int samples;         ///< for each pixel; more than one make edges smooth
    int shadowMapSize;   ///< pixels each way
    float fineLightEnd;  ///< metres; what is farther away has no grain, no shine and hard shadows
    float sharpness;     ///< the share of the screen's pixels, each way, that are drawn
    double work;         ///< of a race's picture, compared with the finest; measured without a card
};

/// Says how finely the window shows the world: as well as this machine can without being late. It begins with
/// the finest quality and goes down as far as it must well before pictures come too late. So that nothing
/// flickers, it goes up again only when somebody says that nobody sees it. Pictures that somebody asks for
/// are always as fine as can be.
class QualityChooser {
public:
    /// From the finest to the quickest.
    static const std::vector<Quality> steps;

    /// The step at which pictures are still sharp but take little work.
    static constexpr size_t frugal = 2;

    /// A machine without a graphics card need not try the finest first.
    void BeginWithoutCard();
    /// The world has been hidden: begins anew, as something else may have kept the machine busy. Where that
    /// was in vain it waits for twice as many of these chances before it tries once more.
    void TryAgain();
    /// From now on no picture is finer than at this step, however quick the machine is.
    void SetFinest(size_t finest);

    const Quality& current() const { return steps[step]; }
    bool isFinest() const { return step == 0; }

    /// Whether it wants to know how long the picture takes that begins at a time, in seconds. Asking costs
    /// the graphics card a pause.
    bool WantsTime(double now) const { return now - lastTime >= pause; }
    void AddTime(double now, double seconds);

private:
    static constexpr double pause = 0.1;  // seconds

    void Begin();
    size_t first() const;  ///< step with which it begins

    bool hasCard = true;
    size_t finestStep = 0;  ///< that somebody wants
    size_t step = 0;
    int chances = 0, chancesToWait = 1;  ///< to go up again: since it went down, and until it tries
    double lastTime = 0;
    std::vector<double> times;  ///< of pictures of this quality, in seconds
};

}  // namespace Engine
