/*
 * Decodes sound files from memory into 16-bit samples and registers itself for this as
 * SoundClip::DecodeFile. Decoding a file first opens it to check and measure it, then returns a
 * clip whose writer opens the same bytes afresh. Within SoundFile, ReadFrame draws packets from
 * ReadPacket, and the library fetches their bytes through Read and Seek.
 */
#include "engine/sound/sound_clip.h"
#include "engine/video/media.h"

namespace engine {
namespace {

// A sound file in memory. Whatever is damaged in the middle of it is left out.
class SoundFile {
 public:
  // Throws std::runtime_error where it is none.
  SoundFile(std::shared_ptr<const std::string> bytes, const std::string& extension)
      : _bytes(std::move(bytes)) {
    constexpr int pieceSize = 1 << 14;
    auto* piece = static_cast<unsigned char*>(av_malloc(pieceSize));
    // The library keeps this pointer for its callbacks, so a SoundFile must not be moved.
    _input.reset(avio_alloc_context(piece, pieceSize, 0, this, &Read, nullptr, &Seek));
    auto* file = avformat_alloc_context();
    file->pb = _input.get();
    // Its content may not choose another format, nor another codec, for which each .wav would be searched.
    file->max_probe_packets = 0;
    // The extension must begin with a dot, which + 1 skips. A failed open frees the context
    // itself, so _file takes it over afterwards.
    if (avformat_open_input(&file, nullptr, av_find_input_format(extension.c_str() + 1), nullptr) < 0)
      throw std::runtime_error("it is damaged, or no " + extension);
    _file.reset(file);
    for (auto* stream : std::span(file->streams, file->nb_streams))
      if (!_stream && stream->codecpar->codec_type == AVMEDIA_TYPE_AUDIO) _stream = stream;
    if (!_stream) throw std::runtime_error("it has no sound");
    _decoder = OpenDecoder(*_stream, 0);
    // Besides proving that the sound can be decoded, this leaves the first frame in _frame, where
    // WriteTo expects it.
    if (!ReadFrame()) throw std::runtime_error("its sound is damaged");
  }

  // Seconds. Where it doesn't say, it is gone through to the end.
  double FindLength() {
    if (_stream->duration > 0) return static_cast<double>(_stream->duration) * av_q2d(_stream->time_base);
    // Packets are counted without decoding. Those read by the constructor are already in _passed.
    // Nothing is left to decode afterwards, so writing needs a new SoundFile.
    while (ReadPacket()) {
    }
    return _passed;
  }

  void WriteTo(SoundData& data, double length) {
    constexpr int rate = 44100;
    int channels = std::min(_frame->ch_layout.nb_channels, 2);
    // Counts the values of all channels: 2 seconds in stereo make 88200 * 2 = 176400.
    data.Begin(rate, channels, static_cast<size_t>(length * rate) * static_cast<size_t>(channels));
    SoundConverter converter(rate, channels);
    do {
      if (!data.Add(converter.Convert(_frame.get()))) return;
    } while (ReadFrame());
    // Fetches the samples that the resampler still holds back.
    data.Add(converter.Convert(nullptr));
  }

 private:
  struct FreeInput {
    // avio_context_free leaves the buffer alone, and the library may have replaced the one it was
    // given, so the current one is freed first.
    void operator()(AVIOContext* input) const {
      av_freep(&input->buffer);
      avio_context_free(&input);
    }
  };

  static int Read(void* file, uint8_t* to, int size) {
    auto& self = *static_cast<SoundFile*>(file);
    // Seek keeps _place within the size, beyond which substr would throw. Exactly at the end the
    // part is empty, which means the end of the file.
    auto part = std::string_view(*self._bytes).substr(self._place, static_cast<size_t>(size));
    std::ranges::copy(part, to);
    self._place += part.size();
    return part.empty() ? AVERROR_EOF : static_cast<int>(part.size());
  }
  static int64_t Seek(void* file, int64_t place, int from) {
    auto& self = *static_cast<SoundFile*>(file);
    auto size = static_cast<int64_t>(self._bytes->size());
    // A question for the size, which must not move the place.
    if (from == AVSEEK_SIZE) return size;
    if (from == SEEK_CUR) place += static_cast<int64_t>(self._place);
    if (from == SEEK_END) place += size;
    if (place < 0 || place > size) return AVERROR(EINVAL);
    self._place = static_cast<size_t>(place);
    return place;
  }

  bool ReadPacket() {
    do {
      av_packet_unref(_packet.get());
      if (av_read_frame(_file.get(), _packet.get()) < 0) return false;
    } while (_packet->stream_index != _stream->index);
    _passed += static_cast<double>(_packet->duration) * av_q2d(_stream->time_base);
    return true;
  }
  bool ReadFrame() {
    while (avcodec_receive_frame(_decoder.get(), _frame.get()) < 0) {
      if (_isAtEnd) return false;
      _isAtEnd = !ReadPacket();
      // The result is ignored on purpose: a packet that the decoder refuses is skipped and the
      // loop goes on. At the end, null makes the decoder hand out the frames it still holds.
      avcodec_send_packet(_decoder.get(), _isAtEnd ? nullptr : _packet.get());
    }
    return true;
  }

  std::shared_ptr<const std::string> _bytes;
  size_t _place = 0;
  // Declared before _file and so destroyed after it, as the open file still refers to its input.
  std::unique_ptr<AVIOContext, FreeInput> _input;
  Held<AVFormatContext, avformat_close_input> _file;
  AVStream* _stream = nullptr;
  MediaDecoder _decoder;
  Held<AVPacket, av_packet_free> _packet{av_packet_alloc()};
  Held<AVFrame, av_frame_free> _frame{av_frame_alloc()};
  double _passed = 0;  // seconds in the packets so far
  bool _isAtEnd = false;
};

const bool soundFileRegistered = [] {
  SoundClip::DecodeFile = [](std::string content, const std::string& extension) {
    av_log_set_level(AV_LOG_QUIET);
    auto bytes = std::make_shared<const std::string>(std::move(content));
    double length = SoundFile(bytes, extension).FindLength();
    if (length > longestMedia) throw std::runtime_error(fmt::format("it lasts {:.0f} seconds", length));
    auto write = [=](SoundData& data) { SoundFile(bytes, extension).WriteTo(data, length); };
    return std::make_shared<SoundClip>(static_cast<float>(length), write, bytes->size());
  };
  return true;
}();

}  // namespace
}  // namespace engine
