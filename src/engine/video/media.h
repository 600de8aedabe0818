#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
}

#include <memory>
#include <span>
#include <stdexcept>

namespace engine {

// What films and sound files share.

constexpr double longestMedia = 600;  // seconds; sound is held in memory

template <class T, void (*Free)(T**)>
struct Freeing {
  void operator()(T* held) const { Free(&held); }
};
template <class T, void (*Free)(T**)>
using Held = std::unique_ptr<T, Freeing<T, Free>>;

inline int Checked(int result) {
  if (result >= 0) return result;
  char reason[AV_ERROR_MAX_STRING_SIZE];
  throw std::runtime_error(av_make_error_string(reason, sizeof reason, result));
}

using MediaDecoder = Held<AVCodecContext, avcodec_free_context>;
inline MediaDecoder OpenDecoder(const AVStream& stream, int strictness) {
  auto* codec = avcodec_find_decoder(stream.codecpar->codec_id);
  MediaDecoder decoder(avcodec_alloc_context3(codec));
  Checked(avcodec_parameters_to_context(decoder.get(), stream.codecpar));
  decoder->pkt_timebase = stream.time_base;
  decoder->err_recognition = strictness;
  Checked(avcodec_open2(decoder.get(), codec, nullptr));
  return decoder;
}

// Makes 16 bits of whatever a decoder gives.
class SoundConverter {
 public:
  SoundConverter(int rate, int channels) : _rate(rate), _channels(channels) {}

  // The values of all channels in turn, until the next call. Null gives what is left at the end.
  std::span<const int16_t> Convert(AVFrame* from) {
    // Where a file doesn't say which channels it has, the library takes each frame for one of another kind.
    if (from && from->ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
      av_channel_layout_default(&from->ch_layout, from->ch_layout.nb_channels);
    _plain.reset(av_frame_alloc());
    av_channel_layout_default(&_plain->ch_layout, _channels);
    _plain->sample_rate = _rate;
    _plain->format = AV_SAMPLE_FMT_S16;
    Checked(swr_convert_frame(_resampler.get(), _plain.get(), from));
    return {reinterpret_cast<const int16_t*>(_plain->data[0]),
            static_cast<size_t>(_plain->nb_samples) * static_cast<size_t>(_channels)};
  }

 private:
  int _rate, _channels;
  Held<SwrContext, swr_free> _resampler{swr_alloc()};
  Held<AVFrame, av_frame_free> _plain;
};

}  // namespace engine
