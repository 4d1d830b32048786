/*
 * Encodes a list of colours and a sine tone into an MP4 that is built wholly in memory, with
 * FFmpeg's libraries. FilmFile sets up and opens both encoders before it writes the header,
 * because the header describes the streams. Then all pictures go in, then all sound, and the muxer
 * puts the packets in order of time until the trailer ends the file.
 */
#include "tests/support/engine/TestFilm.h"

#include <cmath>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace {

constexpr int Width = 64, Height = 48, PicturesASecond = 10, Rate = 48'000;

void Demand(bool isTrue) {
    if (!isTrue)
        throw std::runtime_error("The test's film could not be made");
}

class Track {
public:
    Track(AVFormatContext* file, AVCodecID kind) : _file(file), _stream(avformat_new_stream(file, nullptr)) {
        const AVCodec* codec = avcodec_find_encoder(kind);
        Codec = avcodec_alloc_context3(codec);
        // One tick is one sample of sound or one picture, so the writers below can use plain
        // counts as `pts`.
        Codec->time_base = {1, kind == AV_CODEC_ID_AAC ? Rate : PicturesASecond};
        // MP4 keeps the codec's setup in the file's header, not in the packets, so the encoder
        // must hand it over when it opens.
        Codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    }
    ~Track() { avcodec_free_context(&Codec); }

    // Call it once the fields of `Codec` are set, and before the header is written. The parameters
    // are copied after opening, since only then has the encoder filled in its setup data.
    void Open() {
        Demand(avcodec_open2(Codec, nullptr, nullptr) >= 0);
        avcodec_parameters_from_context(_stream->codecpar, Codec);
        // Only a wish: writing the header may choose another time base for the stream, which is
        // why Write rescales.
        _stream->time_base = Codec->time_base;
    }

    // No frame = the end.
    void Write(AVFrame* frame) {
        Demand(avcodec_send_frame(Codec, frame) >= 0);
        AVPacket* packet = av_packet_alloc();
        // One frame can yield no packet, one or several. The loop ends when the encoder wants more
        // input or, after the end, has nothing left.
        while (avcodec_receive_packet(Codec, packet) >= 0) {
            packet->stream_index = _stream->index;
            packet->duration = packet->duration ? packet->duration : 1;
            av_packet_rescale_ts(packet, Codec->time_base, _stream->time_base);
            // Takes over the packet's data and leaves it blank, so the same packet can be filled
            // again.
            av_interleaved_write_frame(_file, packet);
        }
        av_packet_free(&packet);
    }

    AVCodecContext* Codec;

private:
    AVFormatContext* _file;
    AVStream* _stream;
};

void WriteImages(Track& track, const std::vector<Colour>& colours) {
    AVFrame* frame = av_frame_alloc();
    frame->format = AV_PIX_FMT_YUV420P;
    frame->width = Width;
    frame->height = Height;
    Demand(av_frame_get_buffer(frame, 0) >= 0);
    // Five pictures for each colour: three colours make 15 pictures, and picture 7 shows colour 7
    // / 5 = 1.
    for (int i = 0; i < static_cast<int>(colours.size()) * PicturesASecond / 2; i++) {
        // The encoder may still hold the buffers of the picture before. Then this gives the frame
        // new ones.
        av_frame_make_writable(frame);
        const Colour& colour = colours[static_cast<size_t>(i / (PicturesASecond / 2))];
        // From colour parts of 0 to 1 to video range: pure red has a light of 0.299, which gives
        // 81, 90 and 240 for the three planes.
        float light = 0.299f * colour.r + 0.587f * colour.g + 0.114f * colour.b;
        const float values[] = {16 + 219 * light, 128 + 224 * 0.564f * (colour.b - light),
                                128 + 224 * 0.713f * (colour.r - light)};
        for (int plane = 0; plane < 3; plane++) {
            // The two planes of colour have half as many rows: the upper half is 24 rows of light
            // but 12 of colour.
            int half = frame->linesize[plane] * Height / (plane ? 4 : 2);
            std::fill_n(frame->data[plane], half, static_cast<uint8_t>(std::lround(values[plane])));
            std::fill_n(frame->data[plane] + half, half, plane ? uint8_t{128} : uint8_t{16});
        }
        frame->pts = i;
        track.Write(frame);
    }
    track.Write(nullptr);
    av_frame_free(&frame);
}

void WriteSound(Track& track, double seconds) {
    AVFrame* frame = av_frame_alloc();
    frame->format = AV_SAMPLE_FMT_FLTP;
    // The encoder sets this size when it opens, so Open must come first. The last frame is a full
    // one, too, and the tone may outlast `seconds` a little.
    frame->nb_samples = track.Codec->frame_size;
    frame->sample_rate = Rate;
    av_channel_layout_default(&frame->ch_layout, 1);
    Demand(av_frame_get_buffer(frame, 0) >= 0);
    for (int start = 0; start < seconds * Rate; start += frame->nb_samples) {
        av_frame_make_writable(frame);
        auto* samples = reinterpret_cast<float*>(frame->data[0]);
        // 0.06 radians a sample make about 458 Hz. Counting from `start` keeps the wave unbroken
        // between frames.
        for (int i = 0; i < frame->nb_samples; i++)
            samples[i] = 0.5f * std::sin(0.06f * static_cast<float>(start + i));
        frame->pts = start;
        track.Write(frame);
    }
    track.Write(nullptr);
    av_frame_free(&frame);
}

}  // namespace

std::string FilmFile(const std::vector<Colour>& colours) {
    av_log_set_level(AV_LOG_QUIET);
    AVFormatContext* file = nullptr;
    Demand(avformat_alloc_output_context2(&file, nullptr, "mp4", nullptr) >= 0 && avio_open_dyn_buf(&file->pb) >= 0);
    {
        Track images(file, AV_CODEC_ID_MPEG4), sound(file, AV_CODEC_ID_AAC);
        images.Codec->width = Width;
        images.Codec->height = Height;
        images.Codec->pix_fmt = AV_PIX_FMT_YUV420P;
        images.Open();
        sound.Codec->sample_rate = Rate;
        sound.Codec->sample_fmt = AV_SAMPLE_FMT_FLTP;
        av_channel_layout_default(&sound.Codec->ch_layout, 1);
        sound.Open();
        Demand(avformat_write_header(file, nullptr) >= 0);
        WriteImages(images, colours);
        WriteSound(sound, static_cast<double>(colours.size()) / 2);
        av_write_trailer(file);
    }
    uint8_t* bytes = nullptr;
    // Hands over the buffer, which we must free ourselves; freeing the format context does not
    // close `pb`.
    int count = avio_close_dyn_buf(file->pb, &bytes);
    std::string result(reinterpret_cast<char*>(bytes), static_cast<size_t>(count));
    av_free(bytes);
    avformat_free_context(file);
    return result;
}
