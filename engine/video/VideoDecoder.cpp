/*
 * Decodes a film on a thread of its own and keeps a small stock of pictures and sound for whoever
 * shows it. Decode sleeps until the stock runs low or a seek is asked for, lets the Reader do one
 * step without the lock, and stores the result under it. Taking something from the stock wakes the
 * thread again. Seek merely empties the stock and notes the time; the thread then moves the
 * Reader, which nobody else touches. The mutex guards what both sides share.
 */
#include "engine/video/VideoDecoder.h"

#include "engine/net/WebStream.h"
#include "engine/sound/AudioStream.h"
#include "engine/video/FilmLibraries.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstring>
#include <memory>
#include <stdexcept>
#include <utility>

namespace Engine {

using namespace FilmLibraries;

namespace {

constexpr const char* knownFiles = "matroska,webm,mov,mp4";
constexpr const char* knownCodecs = "vp8,vp9,libdav1d,av1,h264,opus,vorbis,aac,mp3,mp3float";

// What a broken or hostile film can cost.
constexpr size_t largestBlock = 64 << 20;           // bytes that the libraries take at a time
constexpr int64_t mostBytesUpToPicture = 32 << 20;  // from the beginning, or from where somebody goes on
// A file that only makes the libraries jump about has used up its 32 MiB after 512 jumps of 64 KiB
// each.
constexpr int64_t costOfSeeking = 64 << 10;         // as if so many bytes had been read
constexpr size_t mostWaitingBytes = 16 << 20;       // of pictures that are not decoded yet
constexpr int64_t mostPixels = 3840 * 2160;         // of a picture in the film
constexpr int mostStreams = 16;

constexpr int largestWidth = 1280, largestHeight = 720;  // of a picture that is shown
constexpr size_t picturesAhead = 3;
constexpr double soundAhead = 0.6;  // seconds
constexpr double mostSound = 5;     // seconds; where there is so much without a picture, the last one stays
constexpr double longestLag = 1;    // seconds by which sound lies before its picture in a file

// Fits the release functions that take the address of a pointer, so that a unique_ptr can call
// them.
template <auto release>
struct Free {
    template <class T>
    void operator()(T* resource) const {
        release(&resource);
    }
};
template <class T, auto release>
using Owned = std::unique_ptr<T, Free<release>>;
using Packet = Owned<AVPacket, av_packet_free>;
using Frame = Owned<AVFrame, av_frame_free>;

// The context does not free its buffer, and the library may have put another in place of the
// first, so the present one is freed.
void FreeWithBuffer(AVIOContext** io) {
    av_freep(&(*io)->buffer);
    avio_context_free(io);
}

void FreeScaler(SwsContext** scaler) {
    sws_freeContext(*scaler);
}

// The extra 1000 stands for what a packet costs beside its data. Even empty packets thus fill the
// 16 MiB, after some 16,800 of them.
size_t CostOf(const AVPacket& packet) {
    return static_cast<size_t>(packet.size) + 1000;
}

// Passes on results that are not negative, and turns the error codes of the libraries into
// exceptions.
int Check(int result) {
    if (result >= 0) return result;
    std::array<char, AV_ERROR_MAX_STRING_SIZE> text{};
    av_strerror(result, text.data(), text.size());
    throw std::runtime_error(text.data());
}

}  // namespace

// --- The file

class VideoDecoder::Reader {
public:
    /// What one step has brought.
    struct Result {
        // Both are empty after a step that only moved a packet along.
        std::optional<Picture> picture;
        std::optional<Sound> sound;
    };

    Reader(const std::string& url, const std::stop_token& stop);

    Film film() const;
    bool hasAllPictures() const { return isDecoded; }
    // Sound is decoded as soon as it is read, so it ends with the file; pictures still wait in the
    // queue and in the decoder then.
    bool hasAllSound() const { return isRead || !sound; }
    /// Whether it may read on although nobody wants pictures.
    bool hasRoom() const { return waitingBytes < mostWaitingBytes; }

    Result Step(bool wantsPicture);
    void Seek(double time);

private:
    static int ReadBytes(void* reader, uint8_t* target, int most);
    static int64_t SeekBytes(void* reader, int64_t offset, int whence);

    Owned<AVCodecContext, avcodec_free_context> OpenDecoder(AVMediaType type, int& index) const;
    std::optional<Sound> ReadOn();
    std::optional<Picture> DecodePicture();
    std::optional<Sound> DecodeSound(const AVPacket& packet);
    Image Convert(const AVFrame& picture);
    /// None when the file does not tell.
    std::optional<double> TimeOf(const AVFrame& decoded, int index) const;

    WebStream bytes;
    int64_t bytesLeft = mostBytesUpToPicture;
    std::string reason;  ///< why no more bytes come

    // Declared behind `bytes` and before `format`: members go in reverse order, so the format is
    // closed while its input still exists.
    Owned<AVIOContext, FreeWithBuffer> io;
    Owned<AVFormatContext, avformat_close_input> format;
    int pictureIndex = -1, soundIndex = -1;
    Owned<AVCodecContext, avcodec_free_context> pictures, sound;
    Owned<SwsContext, FreeScaler> scaler;
    Owned<SwrContext, swr_free> resampler{swr_alloc()};
    Frame decoded{av_frame_alloc()}, last{av_frame_alloc()}, shown{av_frame_alloc()};

    std::deque<Packet> waiting;  ///< pictures that are not decoded yet; an empty one is the end
    size_t waitingBytes = 0;
    double startTime = 0;              ///< of the first picture, in seconds of the file
    double frameTime = 0;              ///< seconds that a picture lasts
    double nextTime = 0;               ///< when the next picture follows if the file does not tell
    // Starts at 0, so the beginning of a film is treated like a seek to 0.
    std::optional<double> sought = 0;  ///< no picture has come since it went there
    bool isRead = false, isDecoded = false;
};

VideoDecoder::Reader::Reader(const std::string& url, const std::stop_token& stop) : bytes(url, stop) {
    constexpr int bufferSize = 32 << 10;
    av_log_set_level(AV_LOG_QUIET);
    av_max_alloc(largestBlock);
    // The buffer must come from av_malloc, because the library may free or replace it.
    io.reset(avio_alloc_context(static_cast<uint8_t*>(av_malloc(bufferSize)), bufferSize, 0, this, ReadBytes,
                                nullptr, SeekBytes));
    AVFormatContext* opened = avformat_alloc_context();
    opened->pb = io.get();
    // Copies, because the context frees these strings itself.
    opened->format_whitelist = av_strdup(knownFiles);
    opened->codec_whitelist = av_strdup(knownCodecs);
    opened->max_streams = mostStreams;
    // A film may name other files and addresses.
    opened->io_open = [](AVFormatContext*, AVIOContext**, const char*, int, AVDictionary**) {
        return AVERROR(EACCES);
    };
    // Takes no address, since the bytes come through `pb`. Only after success does `format` become
    // the owner.
    const int result = avformat_open_input(&opened, nullptr, nullptr, nullptr);  // frees it when it fails
    // Asked before the result: the library would only report a general input error, while `reason`
    // holds what really happened.
    if (!reason.empty()) throw std::runtime_error(reason);
    Check(result);
    format.reset(opened);
    Check(avformat_find_stream_info(opened, nullptr));
    pictures = OpenDecoder(AVMEDIA_TYPE_VIDEO, pictureIndex);
    sound = OpenDecoder(AVMEDIA_TYPE_AUDIO, soundIndex);
    if (!pictures) throw std::runtime_error("The file has no pictures that can be shown");
    AVStream& stream = *opened->streams[pictureIndex];
    const double rate = av_q2d(av_guess_frame_rate(opened, &stream, nullptr));
    // A rate that is missing or beyond 1 to 240 counts as 30 pictures a second, so frameTime is
    // never zero.
    frameTime = rate >= 1 && rate <= 240 ? 1 / rate : 1.0 / 30;
    if (stream.start_time != AV_NOPTS_VALUE)
        startTime = static_cast<double>(stream.start_time) * av_q2d(stream.time_base);
}

// Called from C code, which no exception may cross. The message is kept in `reason`, and the
// constructor or ReadOn throws it anew.
int VideoDecoder::Reader::ReadBytes(void* reader, uint8_t* target, int most) {
    auto& self = *static_cast<Reader*>(reader);
    try {
        const size_t count = self.bytes.Read(target, static_cast<size_t>(most));
        self.bytesLeft -= static_cast<int64_t>(count);
        if (self.bytesLeft < 0) throw std::runtime_error("The file goes on without any film");
        // No bytes mean the end here; the library expects a code for that, not 0.
        return count > 0 ? static_cast<int>(count) : AVERROR_EOF;
    } catch (const std::exception& error) {
        self.reason = error.what();
        return AVERROR(EIO);
    }
}

int64_t VideoDecoder::Reader::SeekBytes(void* reader, int64_t offset, int whence) {
    auto& self = *static_cast<Reader*>(reader);
    const int64_t size = self.bytes.size();
    whence &= ~AVSEEK_FORCE;
    // Without a known size, neither the size itself nor a place counted from the end can be told.
    if ((whence == AVSEEK_SIZE || whence == SEEK_END) && size <= 0) return AVERROR(ENOSYS);
    if (whence == AVSEEK_SIZE) return size;
    const int64_t start = whence == SEEK_CUR ? self.bytes.position() : whence == SEEK_END ? size : 0;
    // Refuses places before the beginning: from position 1000, an offset of -1500 is less than
    // -1000.
    if (offset < -start) return AVERROR(EINVAL);
    self.bytesLeft -= costOfSeeking;
    self.bytes.Seek(start + offset);
    return start + offset;
}

// Gives null when there is no such stream, no decoder for it, or the decoder does not open. The
// constructor insists on pictures, but a film without usable sound plays silently.
Owned<AVCodecContext, avcodec_free_context> VideoDecoder::Reader::OpenDecoder(AVMediaType type,
                                                                              int& index) const {
    const AVCodec* codec = nullptr;
    index = av_find_best_stream(format.get(), type, -1, -1, &codec, 0);
    if (index < 0 || !codec) return nullptr;
    Owned<AVCodecContext, avcodec_free_context> context(avcodec_alloc_context3(codec));
    context->codec_whitelist = av_strdup(knownCodecs);
    context->max_pixels = mostPixels;
    context->thread_count = 1;
    const bool isOpen = avcodec_parameters_to_context(context.get(), format->streams[index]->codecpar) >= 0 &&
                        avcodec_open2(context.get(), codec, nullptr) >= 0;
    return isOpen ? std::move(context) : nullptr;
}

// An unknown length is negative in the format and gives a count of 0. Ten seconds at 25 pictures a
// second give 250; the upper bound keeps the count within an int.
VideoDecoder::Film VideoDecoder::Reader::film() const {
    const double seconds = static_cast<double>(std::max<int64_t>(format->duration, 0)) / AV_TIME_BASE;
    return {.frameRate = 1 / frameTime,
            .frameCount = static_cast<int>(std::min(std::round(seconds / frameTime), 1e7)),
            .hasSound = sound != nullptr};
}

// Sound is also measured from the first picture, so both share one clock, and sound that comes
// earlier has a negative time.
std::optional<double> VideoDecoder::Reader::TimeOf(const AVFrame& frame, int index) const {
    if (frame.best_effort_timestamp == AV_NOPTS_VALUE) return {};
    return static_cast<double>(frame.best_effort_timestamp) * av_q2d(format->streams[index]->time_base) -
           startTime;
}

// Does one small piece of work, so that the thread can look for a stop or a seek in between. For a
// picture it first asks the decoder, then feeds it a waiting packet, and reads from the file only
// when none waits.
VideoDecoder::Reader::Result VideoDecoder::Reader::Step(bool wantsPicture) {
    // The allowance is renewed only once a picture has come since the last seek, so a file without
    // any cannot be read forever.
    if (!sought) bytesLeft = mostBytesUpToPicture;
    if (!wantsPicture) return {.sound = ReadOn()};
    const int result = avcodec_receive_frame(pictures.get(), decoded.get());
    if (result >= 0) return {.picture = DecodePicture()};
    if (result != AVERROR_EOF && !waiting.empty()) {
        const Packet packet = std::move(waiting.front());
        waiting.pop_front();
        if (packet) waitingBytes -= CostOf(*packet);
        // The empty packet at the end arrives as null, which tells the decoder to give out the
        // pictures it still holds back.
        avcodec_send_packet(pictures.get(), packet.get());  // what is damaged is left out
        return {};
    }
    if (!isRead) return {.sound = ReadOn()};
    isDecoded = true;
    if (!sought || last->width == 0) return {};
    // The place sought lies behind the last picture, so that one is shown for it. Emptying
    // `sought` makes this happen once.
    return {.picture = Picture{*std::exchange(sought, {}), Convert(*last)}};
}

std::optional<VideoDecoder::Sound> VideoDecoder::Reader::ReadOn() {
    if (isRead) return {};
    Packet packet(av_packet_alloc());
    const int result = av_read_frame(format.get(), packet.get());
    if (!reason.empty()) throw std::runtime_error(reason);
    // The empty packet queues up behind the last picture, so the decoder learns of the end only
    // after all the others.
    if (result == AVERROR_EOF) {
        isRead = true;
        waiting.emplace_back();
        return {};
    }
    Check(result);
    // Sound becomes samples at once, but pictures wait in their packed form, which is far smaller.
    // Packets of other streams are dropped.
    if (sound && packet->stream_index == soundIndex) return DecodeSound(*packet);
    if (packet->stream_index == pictureIndex) {
        waitingBytes += CostOf(*packet);
        waiting.push_back(std::move(packet));
    }
    return {};
}

// Gives none for those before the time that was sought.
std::optional<VideoDecoder::Picture> VideoDecoder::Reader::DecodePicture() {
    const double time = TimeOf(*decoded, pictureIndex).value_or(nextTime);
    nextTime = time + frameTime;
    // Leaves out pictures that are over by the time sought. At 25 a second and a seek to 1.00, the
    // one at 0.96 ends at 1.00, below 1.0004, and is skipped; the one at 1.00 is shown. The
    // skipped one is kept in `last` in case the film ends here.
    if (sought && nextTime < *sought + frameTime / 100) {
        av_frame_unref(last.get());
        av_frame_move_ref(last.get(), decoded.get());
        return {};
    }
    // The first picture after a seek bears the time sought, even if it began a little earlier or
    // later, while nextTime goes on from its true time.
    const double shownTime = sought ? *sought : time;
    sought.reset();
    return Picture{shownTime, Convert(*decoded)};
}

std::optional<VideoDecoder::Sound> VideoDecoder::Reader::DecodeSound(const AVPacket& packet) {
    Sound heard;
    const Frame piece(av_frame_alloc());
    // The result is not looked at: a damaged packet simply yields no pieces.
    avcodec_send_packet(sound.get(), &packet);
    while (avcodec_receive_frame(sound.get(), piece.get()) >= 0) {
        const Frame samples(av_frame_alloc());
        samples->format = AV_SAMPLE_FMT_S16;
        samples->sample_rate = AudioStream::rate;
        av_channel_layout_default(&samples->ch_layout, 2);
        // Closing the resampler lets it set itself up anew from the format of this piece; a second
        // failure is thrown.
        if (swr_convert_frame(resampler.get(), samples.get(), piece.get()) < 0) {  // it has changed
            swr_close(resampler.get());
            Check(swr_convert_frame(resampler.get(), samples.get(), piece.get()));
        }
        if (heard.samples.empty()) heard.time = TimeOf(*piece, soundIndex).value_or(nextTime);
        const auto* first = reinterpret_cast<const int16_t*>(samples->data[0]);
        // nb_samples counts for one channel, and the two are interleaved: 1024 become 2048 values.
        heard.samples.insert(heard.samples.end(), first, first + std::ptrdiff_t{2} * samples->nb_samples);
    }
    if (heard.samples.empty()) return {};
    return heard;
}

// Makes the pixels square and fits the picture into 1280 by 720 without ever enlarging it. 1440 by
// 1080 with pixels of 4:3 is 1920 wide, so the scale is 2/3 and the result 1280 by 720.
Image VideoDecoder::Reader::Convert(const AVFrame& picture) {
    const AVRational shape = picture.sample_aspect_ratio;
    const double width =
        picture.width * (shape.num > 0 && shape.den > 0 ? std::clamp(av_q2d(shape), 0.1, 10.0) : 1);
    const double scale = std::min({1.0, largestWidth / width, double{largestHeight} / picture.height});
    const int columns = std::max(static_cast<int>(std::lround(width * scale)), 1);
    const int rows = std::max(static_cast<int>(std::lround(picture.height * scale)), 1);
    if (shown->width != columns || shown->height != rows) {
        av_frame_unref(shown.get());
        shown->format = AV_PIX_FMT_RGBA;
        shown->width = columns;
        shown->height = rows;
        Check(av_frame_get_buffer(shown.get(), 0));
    }
    // The call either gives the old scaler back or frees it and makes another, so ownership must
    // be given up first.
    scaler.reset(sws_getCachedContext(scaler.release(), picture.width, picture.height,
                                      static_cast<AVPixelFormat>(picture.format), columns, rows,
                                      AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!scaler) throw std::runtime_error("The pictures cannot be converted");
    // Takes the colour matrix and range of the film and writes the full range; brightness,
    // contrast and saturation stay as they are.
    sws_setColorspaceDetails(scaler.get(), sws_getCoefficients(picture.colorspace),
                             picture.color_range == AVCOL_RANGE_JPEG, sws_getCoefficients(SWS_CS_DEFAULT), 1,
                             0, 1 << 16, 1 << 16);
    Check(sws_scale(scaler.get(), picture.data, picture.linesize, 0, picture.height, shown->data,
                    shown->linesize));
    Image image(columns, rows);
    // The film's top row goes to the image's last one. Rows are copied singly because those of the
    // frame may be padded.
    for (int y = 0; y < rows; ++y)
        std::memcpy(&image.At(0, rows - 1 - y), shown->data[0] + std::ptrdiff_t{y} * shown->linesize[0],
                    static_cast<size_t>(columns) * sizeof(Image::Pixel));
    return image;
}

void VideoDecoder::Reader::Seek(double time) {
    bytesLeft = mostBytesUpToPicture;
    // To the last place before it where decoding can begin, or to the first one there is. A file that cannot
    // be searched goes on as it was.
    const auto place = static_cast<int64_t>((startTime + time) * AV_TIME_BASE);
    if (av_seek_frame(format.get(), -1, place, AVSEEK_FLAG_BACKWARD) < 0)
        av_seek_frame(format.get(), -1, place, 0);
    // Drops what the decoders hold from the old place, and lets them take packets again if they
    // had been told of the end.
    avcodec_flush_buffers(pictures.get());
    if (sound) avcodec_flush_buffers(sound.get());
    av_frame_unref(last.get());
    waiting.clear();
    waitingBytes = 0;
    isRead = isDecoded = false;
    // Decoding begins at or before the place, and from here on DecodePicture skips forward to
    // `sought`.
    sought = nextTime = time;
}

// --- The thread

double VideoDecoder::Sound::length() const {
    // Two values, one for each channel, make up one moment.
    return static_cast<double>(samples.size()) / 2 / AudioStream::rate;
}

// Opening happens on the thread too, so the constructor does not wait for the file. The address is
// copied, as the caller's string may be gone by then.
VideoDecoder::VideoDecoder(const std::string& url)
    : thread([this, url](const std::stop_token& stop) { Run(stop, url); }) {}

// An exception that left the thread would end the program, so it becomes the text that failure()
// gives. The notice wakes whoever is in WaitFor.
void VideoDecoder::Run(const std::stop_token& stop, const std::string& url) {
    std::string why;
    try {
        Reader reader(url, stop);
        Decode(reader, stop);
    } catch (const std::exception& error) {
        why = error.what();
    }
    const std::lock_guard lock(mutex);
    reason = why;
    changed.notify_all();
}

void VideoDecoder::Decode(Reader& reader, const std::stop_token& stop) {
    std::unique_lock lock(mutex);
    // On a stop the wait gives the value of its condition, which may well be true, hence the
    // question that follows.
    while (changed.wait(lock, stop,
                        [&] { return soughtTime || wantsPicture() || (wantsSound() && reader.hasRoom()); })) {
        if (stop.stop_requested()) return;
        const std::optional<double> target = std::exchange(soughtTime, {});
        const bool needsPicture = wantsPicture();
        // Reading and decoding can take long, and whoever shows the film must not wait for the
        // lock meanwhile.
        lock.unlock();
        if (target) reader.Seek(*target);
        Reader::Result result = reader.Step(needsPicture);
        lock.lock();
        // Somebody went elsewhere during the step, so its result belongs to the old place and is
        // dropped.
        if (soughtTime) continue;
        hasAllPictures = reader.hasAllPictures();
        hasAllSound = reader.hasAllSound();
        if (result.sound) sounds.push_back(std::move(*result.sound));
        // Before the first picture, sound does not hold back the reading, so the oldest piece goes
        // instead of letting the stock grow.
        if (!found && secondsOfSound() > mostSound) sounds.pop_front();
        if (result.picture) {
            lastTime = result.picture->time;
            pictures.push_back(std::move(*result.picture));
            // The film is made known together with its first picture, so film() stays empty until
            // something can be shown.
            if (!found) found = reader.film();
        }
        if (hasAllPictures && !found) throw std::runtime_error("The file has no whole picture");
        changed.notify_all();
    }
}

double VideoDecoder::secondsOfSound() const {
    double seconds = 0;
    for (const Sound& sound : sounds) seconds += sound.length();
    return seconds;
}

// Holds at most three pictures ahead. Five seconds of sound also stop the search for the next one,
// but not for the very first.
bool VideoDecoder::wantsPicture() const {
    return !hasAllPictures && pictures.size() < picturesAhead && (!found || secondsOfSound() < mostSound);
}

bool VideoDecoder::wantsSound() const {
    return !hasAllSound && secondsOfSound() < soundAhead;
}

// --- Whoever shows it

std::optional<VideoDecoder::Film> VideoDecoder::film() const {
    const std::lock_guard lock(mutex);
    return found;
}

std::string VideoDecoder::failure() const {
    const std::lock_guard lock(mutex);
    return reason;
}

// Sound at 8 seconds tells that pictures up to 7 have been met, if there were any. With the last
// picture at 5, the film is therefore ready until 7.
double VideoDecoder::readyUntil() const {
    const std::lock_guard lock(mutex);
    return sounds.empty() ? lastTime : std::max(lastTime, sounds.back().time - longestLag);
}

// Also returns on a failure or when `longest` is over, so the caller cannot take the return itself
// for success.
void VideoDecoder::WaitFor(double time, double longest) const {
    std::unique_lock lock(mutex);
    changed.wait_for(lock, std::chrono::duration<double>(longest), [&] {
        const bool isReady = found && !soughtTime && (lastTime >= time || !wantsPicture()) && !wantsSound();
        return !reason.empty() || isReady;
    });
}

std::optional<Image> VideoDecoder::TakePicture(double time) {
    const std::lock_guard lock(mutex);
    while (!sounds.empty() && sounds.front().time + sounds.front().length() < time) sounds.pop_front();
    std::optional<Image> image;
    // Goes on to the latest picture that is due. With 1.00, 1.04 and 1.08 waiting, a time of 1.05
    // gives the one of 1.04 and leaves 1.08; none means that the picture shown stays.
    while (!pictures.empty() && pictures.front().time <= time) {
        image = std::move(pictures.front().image);
        pictures.pop_front();
    }
    changed.notify_all();
    return image;
}

std::vector<int16_t> VideoDecoder::TakeSound(double time) {
    constexpr double tolerance = 0.1;  // seconds; the ear forgives it, but no gap
    const std::lock_guard lock(mutex);
    while (!sounds.empty() && sounds.front().time + sounds.front().length() < time - tolerance)
        sounds.pop_front();
    // Sound that is still to come remains in the stock: at 2.0, a piece that starts at 2.15 is
    // left for a later call.
    if (sounds.empty() || sounds.front().time > time + tolerance) return {};
    std::vector<int16_t> samples = std::move(sounds.front().samples);
    sounds.pop_front();
    changed.notify_all();
    return samples;
}

// Of several seeks in quick succession only the latest counts, since each overwrites soughtTime.
// What is known of the film stays.
void VideoDecoder::Seek(double time) {
    const std::lock_guard lock(mutex);
    pictures.clear();
    sounds.clear();
    soughtTime = lastTime = time;
    hasAllPictures = false;
    changed.notify_all();
}

}  // namespace Engine
