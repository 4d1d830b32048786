/*
 * Encodes pictures and sound with FFmpeg and writes them as two streams into one MP4 file. The
 * constructor opens the file, starts both encoders and writes the header; each picture then passes
 * through the scaler into the H.264 encoder, and Finish drains that, encodes the whole sound as
 * AAC and writes the trailer. Both tracks share the file context that Parts owns. Finish has to
 * come last and once: without the trailer an MP4 has no index and cannot be played.
 */
#include "FilmFile.h"

#include <algorithm>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}

namespace {

int Demand(int result, const char* task) {
    if (result >= 0)
        return result;
    char reason[AV_ERROR_MAX_STRING_SIZE];
    av_strerror(result, reason, sizeof reason);
    throw std::runtime_error(std::string(task) + ": " + reason);
}

struct FreeFrame {
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
};
using Frame = std::unique_ptr<AVFrame, FreeFrame>;

// Pictures or sound on their way into the file.
class Track {
public:
    Track(AVFormatContext* file, const char* encoder)
        : _file(file), _stream(avformat_new_stream(file, nullptr)), _packet(av_packet_alloc()) {
        const AVCodec* codec = avcodec_find_encoder_by_name(encoder);
        if (!codec)
            throw std::runtime_error(std::string("There is no encoder ") + encoder);
        Codec = avcodec_alloc_context3(codec);
        // MP4 keeps the encoder's headers once for the whole file instead of repeating them in the
        // stream. The encoder reads this flag when it is opened.
        Codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    }
    Track(const Track&) = delete;
    ~Track() {
        av_packet_free(&_packet);
        avcodec_free_context(&Codec);
    }

    // Call it after the settings of Codec are made and before the file's header is written. The
    // parameters are copied after the start because the encoder fills in some itself, such as its
    // headers.
    void Open() {
        Demand(avcodec_open2(Codec, nullptr, nullptr), "An encoder does not start");
        avcodec_parameters_from_context(_stream->codecpar, Codec);
        _stream->time_base = Codec->time_base;
    }

    // No frame = the end.
    void Encode(const AVFrame* frame) {
        Demand(avcodec_send_frame(Codec, frame), "A frame cannot be encoded");
        // One frame can give no packet or several, as an encoder may hold frames back. The loop
        // ends when it wants more input or has been drained, both of which are negative results.
        while (avcodec_receive_packet(Codec, _packet) >= 0) {
            _packet->stream_index = _stream->index;
            // The muxer may choose another time base when the header is written: picture 3 at 1/30
            // would become 1536 at 1/15360.
            av_packet_rescale_ts(_packet, Codec->time_base, _stream->time_base);
            Demand(av_interleaved_write_frame(_file, _packet), "The film cannot be written");
        }
    }

    AVCodecContext* Codec = nullptr;

private:
    AVFormatContext* _file;
    AVStream* _stream;
    AVPacket* _packet;
};

}  // namespace

struct FilmFile::Parts {
    AVFormatContext* File = nullptr;
    std::unique_ptr<Track> Pictures, Sound;
    SwsContext* Scaler = nullptr;
    int64_t PictureCount = 0;

    // Also runs when the constructor of FilmFile throws halfway, so parts may still be null. The
    // output is closed before the context is freed, as freeing does not close it.
    ~Parts() {
        Pictures.reset();
        Sound.reset();
        sws_freeContext(Scaler);
        if (File)
            avio_closep(&File->pb);
        avformat_free_context(File);
    }
};

FilmFile::FilmFile(const std::string& path, int width, int height, int picturesASecond)
    : _parts(std::make_unique<Parts>()) {
    av_log_set_level(AV_LOG_ERROR);
    Demand(avformat_alloc_output_context2(&_parts->File, nullptr, "mp4", path.c_str()), "No film can be made");
    Demand(avio_open(&_parts->File->pb, path.c_str(), AVIO_FLAG_WRITE), path.c_str());

    _parts->Pictures = std::make_unique<Track>(_parts->File, "libx264");
    AVCodecContext& pictures = *_parts->Pictures->Codec;
    pictures.width = width;
    pictures.height = height;
    pictures.pix_fmt = AV_PIX_FMT_YUV420P;
    pictures.time_base = {1, picturesASecond};
    pictures.color_range = AVCOL_RANGE_MPEG;
    pictures.colorspace = AVCOL_SPC_BT709;
    av_opt_set(pictures.priv_data, "preset", "slow", 0);
    av_opt_set(pictures.priv_data, "tune", "animation", 0);
    av_opt_set(pictures.priv_data, "crf", "27", 0);
    _parts->Pictures->Open();

    _parts->Sound = std::make_unique<Track>(_parts->File, "aac");
    AVCodecContext& sound = *_parts->Sound->Codec;
    sound.sample_rate = SoundRate;
    sound.sample_fmt = AV_SAMPLE_FMT_FLTP;
    sound.bit_rate = 112'000;
    sound.time_base = {1, SoundRate};
    av_channel_layout_default(&sound.ch_layout, 2);
    _parts->Sound->Open();

    // So that players can begin before they have read everything.
    AVDictionary* options = nullptr;
    av_dict_set(&options, "movflags", "+faststart", 0);
    int result = avformat_write_header(_parts->File, &options);
    // Freed before the result is looked at, because Demand may throw.
    av_dict_free(&options);
    Demand(result, "The film cannot be begun");
}

FilmFile::~FilmFile() = default;

void FilmFile::Add(const Picture& picture) {
    AVCodecContext& codec = *_parts->Pictures->Codec;
    Frame frame(av_frame_alloc());
    frame->format = codec.pix_fmt;
    frame->width = codec.width;
    frame->height = codec.height;
    frame->pts = _parts->PictureCount++;
    Demand(av_frame_get_buffer(frame.get(), 0), "No room for a picture");

    _parts->Scaler =
        sws_getCachedContext(_parts->Scaler, picture.Width, picture.Height, AV_PIX_FMT_RGBA, codec.width, codec.height,
                             codec.pix_fmt, SWS_AREA | SWS_ACCURATE_RND, nullptr, nullptr, nullptr);
    const int* colours = sws_getCoefficients(SWS_CS_ITU709);
    // Full range in, limited range out, both with BT.709, to match what the constructor tells
    // players; otherwise colours would shift.
    sws_setColorspaceDetails(_parts->Scaler, colours, 1, colours, 0, 0, 1 << 16, 1 << 16);
    // The first row of a picture is its lowest.
    const uint8_t* rows[] = {picture.At(0, picture.Height - 1)};
    // Starts at the top row and steps backwards through memory, 5120 bytes for a width of 1280, so
    // the film is upright.
    const int stride[] = {-4 * picture.Width};
    sws_scale(_parts->Scaler, rows, stride, 0, picture.Height, frame->data, frame->linesize);
    _parts->Pictures->Encode(frame.get());
}

void FilmFile::Finish(const std::vector<float>& samples) {
    _parts->Pictures->Encode(nullptr);
    AVCodecContext& codec = *_parts->Sound->Codec;
    const auto frames = static_cast<int64_t>(samples.size() / 2);
    for (int64_t start = 0; start < frames; start += codec.frame_size) {
        Frame frame(av_frame_alloc());
        frame->format = codec.sample_fmt;
        // The last frame may be shorter: 48,000 moments in frames of 1024 make 46 full ones and
        // one of 896.
        frame->nb_samples = static_cast<int>(std::min<int64_t>(codec.frame_size, frames - start));
        frame->pts = start;
        av_channel_layout_copy(&frame->ch_layout, &codec.ch_layout);
        Demand(av_frame_get_buffer(frame.get(), 0), "No room for the sound");
        // The encoder wants each side in a plane of its own, while the samples alternate: moment
        // 1025 on the second side is samples[2051].
        for (int i = 0; i < frame->nb_samples; i++) {
            for (int side = 0; side < 2; side++)
                reinterpret_cast<float*>(frame->data[side])[i] = samples[static_cast<size_t>(2 * (start + i) + side)];
        }
        _parts->Sound->Encode(frame.get());
    }
    _parts->Sound->Encode(nullptr);
    Demand(av_write_trailer(_parts->File), "The film cannot be ended");
}
