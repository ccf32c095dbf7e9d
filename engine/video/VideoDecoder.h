#pragma once

#include "engine/draw/Image.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace Engine {

/// Fetches a film from a web address and decodes it on a thread of its own, a little ahead of whoever shows
/// it. A film is MP4 or WebM; whatever it says, nothing but its address is ever opened. All times are in
/// seconds from the beginning of the film.
class VideoDecoder {
public:
    struct Film {
        double frameRate = 0;  ///< pictures in a second
        int frameCount = 0;    ///< 0 when nobody knows its end
        bool hasSound = false;
    };
    struct Picture {
        double time = 0;
        Image image;
    };
    struct Sound {
        double time = 0;
        std::vector<int16_t> samples;  ///< as an AudioStream has them

        double length() const;  ///< seconds
    };

    explicit VideoDecoder(const std::string& url);
    /// Waits until the thread has ended, which may take as long as decoding one picture does.
    ~VideoDecoder() = default;
    /// Tells the thread to end, and does not wait.
    void Stop() { thread.request_stop(); }

    /// None until there is a picture to be shown.
    std::optional<Film> film() const;
    /// Why it cannot go on; empty while it can.
    std::string failure() const;
    /// Up to when it can be shown without waiting.
    double readyUntil() const;
    /// Waits until it can be shown up to a time, or cannot go on, or so many real seconds have passed.
    void WaitFor(double time, double longest) const;

    /// The picture to be seen at a time, if it is another one than before. Forgets all that lies before it.
    std::optional<Image> TakePicture(double time);
    /// The sound to be heard at a time; empty when there is none yet.
    std::vector<int16_t> TakeSound(double time);
    /// Goes on from another time.
    void Seek(double time);

private:
    class Reader;

    void Run(const std::stop_token& stop, const std::string& url);
    void Decode(Reader& reader, const std::stop_token& stop);
    double secondsOfSound() const;
    bool wantsPicture() const;
    bool wantsSound() const;

    mutable std::mutex mutex;
    mutable std::condition_variable_any changed;
    // Behind the mutex:
    std::optional<Film> found;
    std::string reason;
    std::deque<Picture> pictures;
    std::deque<Sound> sounds;
    std::optional<double> soughtTime;  ///< where the thread shall go on
    double lastTime = 0;               ///< of the last picture
    bool hasAllPictures = false;
    bool hasAllSound = false;

    std::jthread thread;  ///< ends before what it works with
};

}  // namespace Engine
