/*
 * Decodes an mp4 film, the sound all at once and the pictures one by one on request. The
 * constructor opens the tracks, checks the bounds, reads the file through for its sound and its
 * completeness, and rewinds it. NextFrame then feeds the picture decoder until a frame comes out,
 * and gives nothing at the end until Rewind is called. Failures are thrown as std::runtime_error.
 */
#include "engine/video/video_file.h"

extern "C" {
#include <libswscale/swscale.h>
}

#include "engine/video/media.h"

namespace engine {
namespace {

constexpr int longestVideoSide = 4096;  // pixels
constexpr int soundRate = 44100, soundChannels = 2;

// The pictures or the sound of a file.
struct VideoTrack {
  AVStream* stream = nullptr;  // null where the file has no such track
  MediaDecoder decoder;
  Held<AVFrame, av_frame_free> frame{av_frame_alloc()};

  void Open(AVFormatContext& file, AVMediaType type) {
    int index = av_find_best_stream(&file, type, -1, -1, nullptr, 0);
    // Leaves stream null, which the constructor accepts for sound but not for pictures.
    if (index < 0) return;
    stream = file.streams[index];
    decoder = OpenDecoder(*stream, AV_EF_EXPLODE);  // damage is told, not painted over
  }
  bool Owns(const AVPacket& packet) const { return stream && packet.stream_index == stream->index; }
  // Null for the end.
  void Feed(const AVPacket* packet) { Checked(avcodec_send_packet(decoder.get(), packet)); }
  // The next frame, if the decoder has one.
  bool Receive() {
    int result = avcodec_receive_frame(decoder.get(), frame.get());
    // The decoder wants another packet, or has been emptied after the end; neither is an error.
    if (result == AVERROR(EAGAIN) || result == AVERROR_EOF) return false;
    Checked(result);
    // A decoder can deliver a frame despite errors in it, and then reports them in these flags
    // alone.
    if (frame->decode_error_flags != 0) throw std::runtime_error("a frame is damaged");
    return true;
  }
  double Seconds(int64_t stamp) const { return static_cast<double>(stamp) * av_q2d(stream->time_base); }
};

}  // namespace

struct VideoFile::Decoding {
  // Owns the streams to which both tracks point. Being the first member, it is destroyed last.
  Held<AVFormatContext, avformat_close_input> file;
  Held<AVPacket, av_packet_free> packet{av_packet_alloc()};
  VideoTrack pictures, sound;
  SoundConverter converter{soundRate, soundChannels};
  std::unique_ptr<SwsContext, decltype(&sws_freeContext)> scaler{nullptr, &sws_freeContext};
  Held<AVFrame, av_frame_free> plain{av_frame_alloc()};  // the last picture, whose memory the next one takes
  bool isAtEnd = false;

  // False at the end of the file.
  bool ReadPacket() {
    av_packet_unref(packet.get());
    int result = av_read_frame(file.get(), packet.get());
    if (result == AVERROR_EOF) return false;
    Checked(result);
    if (packet->flags & AV_PKT_FLAG_CORRUPT) throw std::runtime_error("it is cut off");
    return true;
  }

  void AppendSound(const AVPacket* from, SoundData& samples) {
    sound.Feed(from);
    while (sound.Receive()) samples.Add(converter.Convert(sound.frame.get()));
  }

  // Converts the frame that the last successful Receive left in pictures, scaled to the given size
  // if its own differs.
  std::vector<Texture::Pixel> Pixels(int width, int height) {
    auto& from = *pictures.frame;
    // The call either returns the old context or frees it and makes another, so the pointer must
    // give up its ownership first.
    scaler.reset(sws_getCachedContext(scaler.release(), from.width, from.height,
                                      static_cast<AVPixelFormat>(from.format), width, height, AV_PIX_FMT_RGBA,
                                      SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!scaler) throw std::runtime_error("its colours can't be read");
    // The scaler writes whole blocks, so it gets a frame with room beyond each row.
    plain->width = width;
    plain->height = height;
    plain->format = AV_PIX_FMT_RGBA;
    // Allocates the memory of plain if it has none, for which size and format must be set before.
    Checked(sws_scale_frame(scaler.get(), plain.get(), &from));
    std::vector<Texture::Pixel> pixels;
    // Sides are limited to 4096, so the product is at most 16,777,216 and fits an int.
    pixels.reserve(static_cast<size_t>(width * height));
    for (int y = 0; y < height; ++y) {
      // Rows can be longer in memory than the picture is wide: 30 pixels take 120 bytes, and with
      // a linesize of 128 the last 8 must be left out. Hence the copying row by row.
      auto* row = reinterpret_cast<const Texture::Pixel*>(plain->data[0] + y * plain->linesize[0]);
      pixels.insert(pixels.end(), row, row + width);
    }
    return pixels;
  }
};

VideoFile::VideoFile(const std::string& path) : _decoding(std::make_unique<Decoding>()) {
  av_log_set_level(AV_LOG_QUIET);
  AVFormatContext* file = nullptr;
  // Neither its name nor its content may choose another protocol or format.
  Checked(avformat_open_input(&file, ("file:" + path).c_str(), av_find_input_format("mp4"), nullptr));
  // Taken over after the open succeeded, as a failed one frees the context itself.
  _decoding->file.reset(file);
  auto& pictures = _decoding->pictures;
  pictures.Open(*file, AVMEDIA_TYPE_VIDEO);
  if (!pictures.stream) throw std::runtime_error("it has no pictures");
  _decoding->sound.Open(*file, AVMEDIA_TYPE_AUDIO);

  _width = pictures.stream->codecpar->width;
  _height = pictures.stream->codecpar->height;
  // An unknown duration is a large negative number in the library, and so is refused below as a
  // length of 0 or less.
  _length = pictures.Seconds(pictures.stream->duration);
  if (std::min(_width, _height) < 1 || std::max(_width, _height) > longestVideoSide || _length <= 0 ||
      _length > longestMedia)
    throw std::runtime_error("its size or length is out of bounds");
  ReadThrough();
  Rewind();
}

VideoFile::~VideoFile() = default;

void VideoFile::ReadThrough() {
  auto& decoding = *_decoding;
  if (decoding.sound.stream) {
    _sound = std::make_shared<SoundData>();
    // The cast comes before the factor for the channels, so that the count holds whole pairs. The
    // longest film needs 600 * 44100 * 2 = 52,920,000 values.
    _sound->Begin(soundRate, soundChannels, static_cast<size_t>(_length * soundRate) * soundChannels);
  }
  int64_t frames = 0;
  while (decoding.ReadPacket()) {
    // Pictures are counted here and not decoded, so damage inside one comes to light in NextFrame.
    if (decoding.pictures.Owns(*decoding.packet)) ++frames;
    if (decoding.sound.Owns(*decoding.packet)) decoding.AppendSound(decoding.packet.get(), *_sound);
  }
  // nb_frames is 0 where the file doesn't tell it, so having no pictures needs a test of its own.
  if (frames == 0 || frames < decoding.pictures.stream->nb_frames) throw std::runtime_error("it is cut off");
  if (!_sound) return;
  decoding.AppendSound(nullptr, *_sound);
  _sound->FillUp();  // so that it loops with the pictures
}

void VideoFile::Rewind() {
  auto& pictures = _decoding->pictures;
  Checked(av_seek_frame(_decoding->file.get(), pictures.stream->index, 0, AVSEEK_FLAG_BACKWARD));
  // Drops frames from before the jump and ends the drained state, in which the decoder would
  // accept no more packets. The sound decoder needs none of this, as NextFrame passes over sound
  // packets.
  avcodec_flush_buffers(pictures.decoder.get());
  _decoding->isAtEnd = false;
}

std::optional<VideoFrame> VideoFile::NextFrame() {
  auto& decoding = *_decoding;
  auto& pictures = decoding.pictures;
  while (!pictures.Receive()) {
    // Tested after Receive, so the frames that the decoder held back come out first. It also keeps
    // the null packet from being fed twice.
    if (decoding.isAtEnd) return std::nullopt;
    decoding.isAtEnd = !decoding.ReadPacket();
    if (decoding.isAtEnd)
      pictures.Feed(nullptr);
    else if (pictures.Owns(*decoding.packet))
      pictures.Feed(decoding.packet.get());
  }
  // The clamp also turns a missing timestamp, a large negative number, into 0.
  double time = std::clamp(pictures.Seconds(pictures.frame->best_effort_timestamp), 0.0, _length);
  return VideoFrame{time, _width, _height, decoding.Pixels(_width, _height)};
}

}  // namespace engine
