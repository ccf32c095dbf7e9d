/*
 * Stands in for linking with the film libraries: each wrapper bears the name of a C function and
 * looks up the real one when it is first called. Code in namespace Engine that uses this namespace
 * finds the wrappers before the global declarations, so its calls look like ordinary ones.
 */
#pragma once

#include <stdexcept>
#include <string>

#include <dlfcn.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

/// What the engine calls of the libraries that know films. They bring eighty others with them, so they are
/// loaded with the first film: the game starts sooner.
namespace Engine::FilmLibraries {

// Throws when a library cannot be loaded or when neither knows the name. The handles are not
// closed, so the addresses found stay valid.
inline void* Find(const char* name) {
    for (const char* library : {"libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR),
                                "libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR)}) {
        // Loading a library again gives the same handle, so a later lookup costs little.
        void* const loaded = dlopen(library, RTLD_LAZY);  // with all that it needs
        if (!loaded) throw std::runtime_error(dlerror());
        // The search goes on into the libraries that this one depends on, so two names are enough
        // to reach the codecs and the resampler too.
        if (void* const found = dlsym(loaded, name)) return found;
    }
    throw std::runtime_error(std::string("The libraries that know films lack ") + name);
}

// The type comes from the header's declaration, which needs no linking. The static is set once for
// each combination of argument types; if Find throws, it stays unset and the next call tries
// again. Being constexpr objects, the wrappers can also serve as template arguments.
#define ENGINE_FILM_FUNCTION(name)                                                      \
    inline constexpr auto name = [](auto... arguments) {                                \
        static auto* const function = reinterpret_cast<decltype(&::name)>(Find(#name)); \
        return function(arguments...);                                                  \
    };

ENGINE_FILM_FUNCTION(av_channel_layout_default)
ENGINE_FILM_FUNCTION(av_find_best_stream)
ENGINE_FILM_FUNCTION(av_frame_alloc)
ENGINE_FILM_FUNCTION(av_frame_free)
ENGINE_FILM_FUNCTION(av_frame_get_buffer)
ENGINE_FILM_FUNCTION(av_frame_move_ref)
ENGINE_FILM_FUNCTION(av_frame_unref)
ENGINE_FILM_FUNCTION(av_freep)
ENGINE_FILM_FUNCTION(av_guess_frame_rate)
ENGINE_FILM_FUNCTION(av_log_set_level)
ENGINE_FILM_FUNCTION(av_malloc)
ENGINE_FILM_FUNCTION(av_max_alloc)
ENGINE_FILM_FUNCTION(av_packet_alloc)
ENGINE_FILM_FUNCTION(av_packet_free)
ENGINE_FILM_FUNCTION(av_read_frame)
ENGINE_FILM_FUNCTION(av_seek_frame)
ENGINE_FILM_FUNCTION(av_strdup)
ENGINE_FILM_FUNCTION(av_strerror)
ENGINE_FILM_FUNCTION(avcodec_alloc_context3)
ENGINE_FILM_FUNCTION(avcodec_flush_buffers)
ENGINE_FILM_FUNCTION(avcodec_free_context)
ENGINE_FILM_FUNCTION(avcodec_open2)
ENGINE_FILM_FUNCTION(avcodec_parameters_to_context)
ENGINE_FILM_FUNCTION(avcodec_receive_frame)
ENGINE_FILM_FUNCTION(avcodec_send_packet)
ENGINE_FILM_FUNCTION(avformat_alloc_context)
ENGINE_FILM_FUNCTION(avformat_close_input)
ENGINE_FILM_FUNCTION(avformat_find_stream_info)
ENGINE_FILM_FUNCTION(avformat_open_input)
ENGINE_FILM_FUNCTION(avio_alloc_context)
ENGINE_FILM_FUNCTION(avio_context_free)
ENGINE_FILM_FUNCTION(swr_alloc)
ENGINE_FILM_FUNCTION(swr_close)
ENGINE_FILM_FUNCTION(swr_convert_frame)
ENGINE_FILM_FUNCTION(swr_free)
ENGINE_FILM_FUNCTION(sws_freeContext)
ENGINE_FILM_FUNCTION(sws_getCachedContext)
ENGINE_FILM_FUNCTION(sws_getCoefficients)
ENGINE_FILM_FUNCTION(sws_scale)
ENGINE_FILM_FUNCTION(sws_setColorspaceDetails)

}  // namespace Engine::FilmLibraries
