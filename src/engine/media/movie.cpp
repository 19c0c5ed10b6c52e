#include "engine/media/movie.h"
#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>
#include "engine/core/library.h"
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace engine {
namespace {
constexpr std::size_t kAhead = 4;
constexpr int kLargest = 4096;  // pixels a side
constexpr double kUsualStep = 1 / 30.0, kLongestStep = 2;
constexpr std::size_t kMostSound = 10 * 48000 * 2;  // that waits for the next picture; there may never be one

template <auto free>
struct Freed {
  template <class T>
  void operator()(T* p) const {
    free(&p);
  }
};

using Format = std::unique_ptr<AVFormatContext, Freed<[](AVFormatContext** p) { avformat_close_input(p); }>>;
using Codec = std::unique_ptr<AVCodecContext, Freed<[](AVCodecContext** p) { avcodec_free_context(p); }>>;
using Packet = std::unique_ptr<AVPacket, Freed<[](AVPacket** p) { av_packet_free(p); }>>;
using Frame = std::unique_ptr<AVFrame, Freed<[](AVFrame** p) { av_frame_free(p); }>>;
using Resampler = std::unique_ptr<SwrContext, Freed<[](SwrContext** p) { swr_free(p); }>>;

struct Scaler {
  SwsContext* context = nullptr;

  ~Scaler() { sws_freeContext(context); }
};

std::string Words(int error) {
  char text[AV_ERROR_MAX_STRING_SIZE] = "";
  av_strerror(error, text, sizeof text);
  return text;
}

int OpenFile(const std::string& file, std::atomic<bool>& quit, Format& format) {
  AVFormatContext* context = avformat_alloc_context();
  context->interrupt_callback.callback = [](void* p) { return int(static_cast<std::atomic<bool>*>(p)->load()); };
  context->interrupt_callback.opaque = &quit;
  AVDictionary* options = nullptr;  // a "movie" may otherwise be a list that names other files
  av_dict_set(&options, "protocol_whitelist", "file", 0);
  av_dict_set(&options, "format_whitelist", "mov,mp4,matroska,webm", 0);
  const int result = avformat_open_input(&context, file.c_str(), nullptr, &options);
  av_dict_free(&options);
  if (result < 0) return result;
  format.reset(context);
  return avformat_find_stream_info(context, nullptr);
}

Codec OpenCodec(const AVStream& stream) {
  const AVCodec* decoder = avcodec_find_decoder(stream.codecpar->codec_id);
  if (!decoder) return {};
  Codec codec(avcodec_alloc_context3(decoder));
  if (avcodec_parameters_to_context(codec.get(), stream.codecpar) < 0) return {};
  codec->thread_count = 1;
  if (avcodec_open2(codec.get(), decoder, nullptr) < 0) return {};
  return codec;
}

// Whatever a movie's sound is, ours is stereo at 48 kHz. A damaged one may change its kind on the way.
class SoundReader {
 public:
  void Read(AVCodecContext& codec, const AVPacket& packet, AVFrame& frame, std::vector<float>& sound) {
    if (avcodec_send_packet(&codec, &packet) < 0) return;
    while (avcodec_receive_frame(&codec, &frame) >= 0) {
      if (!Ready(frame)) continue;
      const int room = swr_get_out_samples(resampler_.get(), frame.nb_samples);
      if (room <= 0) continue;
      const std::size_t before = sound.size();
      sound.resize(before + std::size_t(2 * room));
      auto* to = reinterpret_cast<std::uint8_t*>(sound.data() + before);
      const int got = swr_convert(resampler_.get(), &to, room, const_cast<const std::uint8_t**>(frame.extended_data),
                                  frame.nb_samples);
      sound.resize(before + std::size_t(2 * std::max(got, 0)));
    }
  }

 private:
  bool Ready(AVFrame& frame) {
    if (resampler_ && frame.format == format_ && frame.sample_rate == rate_ && frame.ch_layout.nb_channels == channels_)
      return true;
    AVChannelLayout stereo{};
    av_channel_layout_default(&stereo, 2);
    SwrContext* made = nullptr;
    const int result = swr_alloc_set_opts2(&made, &stereo, AV_SAMPLE_FMT_FLT, 48000, &frame.ch_layout,
                                           AVSampleFormat(frame.format), frame.sample_rate, 0, nullptr);
    resampler_.reset(made);
    if (result < 0 || swr_init(made) < 0) resampler_ = nullptr;
    format_ = frame.format;
    rate_ = frame.sample_rate;
    channels_ = frame.ch_layout.nb_channels;
    return resampler_ != nullptr;
  }

  Resampler resampler_;
  int format_ = 0, rate_ = 0, channels_ = 0;
};
}  // namespace

Movie::Movie(std::string file, bool loop, bool withSound) : file_(std::move(file)), withSound_(withSound), loop_(loop) {
  static const bool installed = OpenLibraries({"avutil", "swresample", "swscale", "avcodec", "avformat"});
  if (!installed) {
    known_ = ended_ = true;
    error_ = "movies need libavformat";
    return;
  }
  av_log_set_level(AV_LOG_QUIET);
  thread_ = std::thread([this] { Decode(); });
}

Movie::~Movie() {
  {
    std::lock_guard lock(mutex_);
    quit_ = true;
  }
  room_.notify_all();
  if (thread_.joinable()) thread_.join();
}

// ---- the main thread's side -----------------------------------------------------------------------------------------
void Movie::Wait(double seconds) {
  std::unique_lock lock(mutex_);
  news_.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return ended_ || !pictures_.empty(); });
}

Movie::Glance Movie::Look() {
  std::lock_guard lock(mutex_);
  return {known_, ended_ && pictures_.empty(), size_, pictures_.empty() ? kNoPicture : pictures_.front().at};
}

Movie::Picture Movie::Take() {
  std::unique_lock lock(mutex_);
  Picture next = std::move(pictures_.front());
  pictures_.pop_front();
  lock.unlock();
  room_.notify_one();
  return next;
}

void Movie::GiveBack(Picture picture) {
  std::lock_guard lock(mutex_);
  if (spare_.size() < kAhead) spare_.push_back(std::move(picture.rgba));
}

std::string Movie::Error() {
  std::lock_guard lock(mutex_);
  return error_;
}

// ---- the thread's side ----------------------------------------------------------------------------------------------
void Movie::Decode() {
  double start = 0;
  std::string error;
  bool again = false;
  do {  // opening it anew is simpler than going back
    error = DecodeRound(start, std::exchange(again, true));
  } while (error.empty() && loop_ && !quit_);
  std::lock_guard lock(mutex_);
  known_ = ended_ = true;
  if (!quit_) error_ = error;
  news_.notify_all();
}

bool Movie::Offer(Picture&& picture, Vec2i size) {
  std::unique_lock lock(mutex_);
  room_.wait(lock, [this] { return quit_ || pictures_.size() < kAhead; });
  if (quit_) return false;
  known_ = true;
  size_ = size;
  pictures_.push_back(std::move(picture));
  news_.notify_all();
  return true;
}

std::string Movie::DecodeRound(double& start, bool again) {
  Format format;
  if (int result = OpenFile(file_, quit_, format); result < 0) return Words(result);
  const int video = av_find_best_stream(format.get(), AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
  if (video < 0) return Words(video);
  const AVStream& stream = *format->streams[video];
  const Codec codec = OpenCodec(stream);
  if (!codec || codec->width < 1 || codec->width > kLargest || codec->height < 1 || codec->height > kLargest)
    return "no such pictures can be decoded";
  const Vec2i size{codec->width, codec->height};
  const int audio = withSound_ ? av_find_best_stream(format.get(), AVMEDIA_TYPE_AUDIO, -1, video, nullptr, 0) : -1;
  const Codec audioCodec = audio >= 0 ? OpenCodec(*format->streams[audio]) : nullptr;

  const Packet packet(av_packet_alloc());
  const Frame frame(av_frame_alloc());
  Scaler scaler;
  SoundReader soundReader;
  std::vector<float> sound;
  double first = 0, last = 0;
  bool any = false;
  for (bool atEnd = false; !atEnd && !quit_;) {
    const int read = av_read_frame(format.get(), packet.get());
    if (read == AVERROR(EAGAIN)) continue;
    atEnd = read < 0;
    if (atEnd && read != AVERROR_EOF) return Words(read);
    if (atEnd)
      avcodec_send_packet(codec.get(), nullptr);
    else if (packet->stream_index == video)
      avcodec_send_packet(codec.get(), packet.get());
    else if (audioCodec && packet->stream_index == audio && sound.size() < kMostSound)
      soundReader.Read(*audioCodec, *packet, *frame, sound);
    av_packet_unref(packet.get());

    while (!quit_ && avcodec_receive_frame(codec.get(), frame.get()) >= 0) {
      // A damaged time stamp could put the next picture hours ahead.
      const double stamp = double(frame->best_effort_timestamp) * av_q2d(stream.time_base);
      if (!any) first = stamp;
      const double at = stamp - first;
      last = !any ? 0 : at > last && at < last + kLongestStep ? at : last + kUsualStep;
      Picture picture;
      picture.at = start + last;
      picture.newRound = again && !any;
      picture.sound = std::exchange(sound, {});
      {
        std::lock_guard lock(mutex_);
        if (!spare_.empty()) {
          picture.rgba = std::move(spare_.back());
          spare_.pop_back();
        }
      }
      picture.rgba.resize(std::size_t(size.x) * std::size_t(size.y) * 4);
      scaler.context = sws_getCachedContext(scaler.context, frame->width, frame->height, AVPixelFormat(frame->format),
                                            size.x, size.y, AV_PIX_FMT_RGBA, SWS_POINT, nullptr, nullptr, nullptr);
      if (!scaler.context) return "pictures of an unknown kind";
      std::uint8_t* to[] = {picture.rgba.data()};
      const int pitch[] = {size.x * 4};
      sws_scale(scaler.context, frame->data, frame->linesize, 0, frame->height, to, pitch);
      any = true;
      if (!Offer(std::move(picture), size)) return "";
    }
  }
  if (!any && !quit_) return "it holds no picture";
  const double rate = av_q2d(stream.avg_frame_rate);
  start += last + (rate > 1 / kLongestStep ? 1 / rate : kUsualStep);
  return "";
}
}  // namespace engine
