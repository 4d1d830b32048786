/*
 * Decodes an MP4 film with FFmpeg into RGBA pictures and 16-bit stereo sound. Bytes serves the raw
 * data, Input sorts packets by stream, a Track turns the packets of one stream into frames with
 * times, and Scaler and Resampler convert these. Both tracks pull from the same Input, so asking
 * for one stream may set aside packets of the other. A move must therefore empty the waiting
 * packets and both decoders together.
 */
#include "engine/video/MediaFile.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <deque>
#include <map>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace {

// Each kind of thing that the libraries make goes back to them.
struct GiveBack {
    void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
    void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
    void operator()(AVFormatContext* format) const { avformat_close_input(&format); }
    void operator()(SwsContext* scaler) const { sws_freeContext(scaler); }
    void operator()(SwrContext* resampler) const { swr_free(&resampler); }
    // The library may have replaced the buffer it was given, so the one that the context holds now
    // is freed, and before the context that points to it.
    void operator()(AVIOContext* io) const {
        av_freep(&io->buffer);
        avio_context_free(&io);
    }
    void operator()(std::FILE* file) const { std::fclose(file); }
};
template <class T>
using Own = std::unique_ptr<T, GiveBack>;

// FFmpeg tells failure by negative numbers; zero and positive results pass.
void Demand(int result, const char* what) {
    if (result >= 0)
        return;
    char reason[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(result, reason, sizeof(reason));
    throw std::runtime_error(std::string(what) + ": " + reason);
}

// The bytes of a film. The libraries open nothing by themselves, whatever a film names.
class Bytes {
public:
    // The path counts only when there are no bytes in memory.
    explicit Bytes(MediaPlace place) : _place(std::move(place)) {
        if (_place.Bytes) {
            _length = static_cast<int64_t>(_place.Bytes->size());
            return;
        }
        _file.reset(std::fopen(_place.Path.c_str(), "rb"));
        if (!_file || fseeko(_file.get(), 0, SEEK_END) != 0)
            throw std::runtime_error("There is no film in " + _place.Path);
        _length = ftello(_file.get());
    }

    // Gives what is left when more is asked: at 90 of 100 bytes, a wish for 65536 yields 10, and
    // the next call the end. The end has a code of its own, because FFmpeg does not take 0 for it.
    int Read(uint8_t* to, int count) {
        count = static_cast<int>(std::clamp<int64_t>(count, 0, _length - _at));
        if (count == 0)
            return AVERROR_EOF;
        if (!_file)
            std::memcpy(to, _place.Bytes->data() + _at, static_cast<size_t>(count));
        else if (fseeko(_file.get(), _at, SEEK_SET) != 0 ||
                 std::fread(to, 1, static_cast<size_t>(count), _file.get()) != static_cast<size_t>(count))
            return AVERROR(EIO);
        // Moves on only after a full read, so a failed one leaves the place as it was. Seek
        // changes nothing but this number; the file itself is moved before each read.
        _at += count;
        return count;
    }

    int64_t Seek(int64_t offset, int from) {
        // FFmpeg asks for the length through the same function, and the place must not change
        // then.
        if (from & AVSEEK_SIZE)
            return _length;
        // The library may add a flag to the origin, so only the two lowest bits are compared. What
        // is neither SEEK_CUR nor SEEK_END counts from the start.
        int64_t start = (from & 3) == SEEK_CUR ? _at : (from & 3) == SEEK_END ? _length : 0;
        return _at = std::clamp<int64_t>(start + offset, 0, _length);
    }

private:
    MediaPlace _place;
    Own<std::FILE> _file;
    int64_t _length = 0;
    int64_t _at = 0;
};

}  // namespace

// The packets of a film, by their stream.
class MediaFile::Input {
public:
    explicit Input(MediaPlace place) : _bytes(std::move(place)) {
        constexpr int BufferSize = 1 << 16;
        _io.reset(avio_alloc_context(
            static_cast<uint8_t*>(av_malloc(BufferSize)), BufferSize, 0, &_bytes,
            [](void* bytes, uint8_t* to, int count) { return static_cast<Bytes*>(bytes)->Read(to, count); }, nullptr,
            [](void* bytes, int64_t offset, int from) { return static_cast<Bytes*>(bytes)->Seek(offset, from); }));
        // With its pb set beforehand, the format reads through these callbacks, and closing it
        // leaves the AVIOContext alone. That is why _io owns it separately.
        AVFormatContext* format = avformat_alloc_context();
        format->pb = _io.get();
        format->io_open = [](AVFormatContext*, AVIOContext**, const char*, int, AVDictionary**) {
            return AVERROR(EACCES);
        };
        // This call frees the context when it fails.
        Demand(avformat_open_input(&format, nullptr, av_find_input_format("mp4"), nullptr), "This is no film");
        _format.reset(format);
        Demand(avformat_find_stream_info(format, nullptr), "The film cannot be read");
        // Use turns single streams on again. Packets of the others would otherwise pile up in
        // _waiting, where nobody fetches them.
        for (unsigned i = 0; i < format->nb_streams; i++)
            format->streams[i]->discard = AVDISCARD_ALL;
    }

    // None when there is no such stream.
    AVStream* Use(AVMediaType kind) {
        int index = av_find_best_stream(_format.get(), kind, -1, -1, nullptr, 0);
        if (index < 0)
            return nullptr;
        AVStream* stream = _format->streams[index];
        stream->discard = AVDISCARD_DEFAULT;
        return stream;
    }

    // None at the end.
    Own<AVPacket> Next(int stream) {
        // Reads on until a packet of this stream turns up. If two sound packets lie before the
        // next picture, asking for the picture puts both into the sound's queue, and later calls
        // for sound take them without reading.
        while (_waiting[stream].empty()) {
            Own<AVPacket> packet(av_packet_alloc());
            int result = av_read_frame(_format.get(), packet.get());
            if (result == AVERROR_EOF)
                return nullptr;
            Demand(result, "The film breaks off");
            Keep(std::move(packet));
        }
        Own<AVPacket> packet = std::move(_waiting[stream].front());
        _waiting[stream].pop_front();
        _bytesWaiting -= packet->size;
        return packet;
    }

    // Packets that wait belong to the old place. The film's own start is added because its times
    // need not begin at 0: with a start of 1 s, moving to 2.5 gives 3,500,000 microseconds.
    // Seeking backward lands on a key frame at or before that moment, from which decoding can
    // begin.
    void MoveTo(double seconds) {
        _waiting.clear();
        _bytesWaiting = 0;
        auto place = static_cast<int64_t>(seconds * AV_TIME_BASE) + Start();
        Demand(av_seek_frame(_format.get(), -1, place, AVSEEK_FLAG_BACKWARD), "The film cannot be moved");
    }

    // A time of 90000 in units of 1/30000 s is 3 s; in a film that starts at 1 s, this gives 2.
    double Seconds(int64_t time, AVRational unit) const {
        return static_cast<double>(time) * av_q2d(unit) - static_cast<double>(Start()) / AV_TIME_BASE;
    }

private:
    int64_t Start() const { return _format->start_time == AV_NOPTS_VALUE ? 0 : _format->start_time; }

    // Limits memory when one stream is read far ahead of the other. The 64 MiB hold for all queues
    // together, and Next takes off what it hands out.
    void Keep(Own<AVPacket> packet) {
        constexpr int64_t MostBytesWaiting = 64 << 20;
        _bytesWaiting += packet->size;
        if (_bytesWaiting > MostBytesWaiting)
            throw std::runtime_error("The film's pictures and sound lie too far apart");
        _waiting[packet->stream_index].push_back(std::move(packet));
    }

    // The order matters: members are destroyed from the last to the first, so the format closes
    // while its _io and _bytes still exist.
    Bytes _bytes;
    Own<AVIOContext> _io;
    Own<AVFormatContext> _format;
    std::map<int, std::deque<Own<AVPacket>>> _waiting;
    int64_t _bytesWaiting = 0;
};

// One stream while it is decoded.
class MediaFile::Track {
public:
    Track(Input& input, const AVStream& stream) : _input(input), _stream(stream), _frame(av_frame_alloc()) {
        const AVCodec* codec = avcodec_find_decoder(stream.codecpar->codec_id);
        if (!codec)
            throw std::runtime_error("The film is of a kind that is not known");
        _codec.reset(avcodec_alloc_context3(codec));
        Demand(avcodec_parameters_to_context(_codec.get(), stream.codecpar), "The film cannot be decoded");
        // Set before the codec is opened, so that it refuses larger pictures instead of making
        // room for them.
        _codec->max_pixels = Picture::MostPixels;
        _codec->thread_count = 2;
        Demand(avcodec_open2(_codec.get(), codec, nullptr), "The film cannot be decoded");
    }

    // None at the end. Valid until the next call.
    const AVFrame* Next() {
        // Frames are fetched before a packet is sent, since one packet may give several frames or
        // none. The decoder is thus drained when the next packet comes.
        while (true) {
            int result = avcodec_receive_frame(_codec.get(), _frame.get());
            if (result >= 0) {
                FindTime();
                return _frame.get();
            }
            if (result == AVERROR_EOF || _isAtEnd)
                return nullptr;
            // Also after a damaged part: what follows may be whole again.
            Own<AVPacket> packet = _input.Next(_stream.index);
            // An empty packet tells the decoder that nothing follows. It then hands out the frames
            // it still holds, and the loop returns them one by one before it ends.
            _isAtEnd = !packet;
            avcodec_send_packet(_codec.get(), packet.get());
        }
    }
    // After its end a decoder takes no more packets until it is flushed. Flushing also drops
    // frames of the old place.
    void Forget() {
        avcodec_flush_buffers(_codec.get());
        _isAtEnd = false;
    }

    double Start() const { return _start; }
    double End() const { return _end; }

private:
    // Frames of damaged films may have any time, or none; they follow the one before.
    void FindTime() {
        constexpr double UsualLength = 1 / 30.0, MostLength = 10, MostSeconds = 24 * 3600;
        int64_t time = _frame->best_effort_timestamp;
#if LIBAVUTIL_VERSION_MAJOR >= 58
        int64_t length = _frame->duration;
#else
        // In Debian 12.
        int64_t length = _frame->pkt_duration;
#endif
        // A missing time, or one outside -10 s to 24 hours, is replaced by the end of the frame
        // before. A frame marked 100000 s after one that ended at 4.0 thus starts at 4.0.
        double start = time == AV_NOPTS_VALUE ? _end : _input.Seconds(time, _stream.time_base);
        _start = start > -MostLength && start < MostSeconds ? start : _end;
        // An unknown length counts as 1/30 s, and a longer one than 10 s is cut to that.
        _end = _start + (length > 0 ? std::min(static_cast<double>(length) * av_q2d(_stream.time_base), MostLength)
                                    : UsualLength);
    }

    Input& _input;
    const AVStream& _stream;
    Own<AVCodecContext> _codec;
    Own<AVFrame> _frame;
    bool _isAtEnd = false;
    double _start = 0;
    double _end = 0;
};

struct MediaFile::Scaler {
    Own<SwsContext> Context;
    std::vector<uint8_t> Rows;

    Picture Scale(const AVFrame& frame) {
        Picture picture = Picture::ForFile(static_cast<uint64_t>(frame.width), static_cast<uint64_t>(frame.height));
        auto format = static_cast<AVPixelFormat>(frame.format);
        // This call takes over the old context: it returns the same one if the sizes and format
        // still fit, or else frees it and makes another. Hence the release, without which it would
        // be freed twice.
        Context.reset(sws_getCachedContext(Context.release(), frame.width, frame.height, format, frame.width,
                                           frame.height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
        if (!Context)
            throw std::runtime_error("The film's pictures are of a kind that is not known");
        SetColours(frame);

        // Rows are a bit longer than the picture, because they are written many pixels at a time.
        constexpr int Room = 64;
        // Rounds down to a multiple of 64 after adding 128, which leaves more than 64 bytes spare.
        // A width of 100 needs 400 bytes and gets 512.
        int length = (4 * frame.width + 2 * Room) / Room * Room;
        Rows.resize(static_cast<size_t>(length) * static_cast<size_t>(frame.height) + Room);
        uint8_t* rows = Rows.data();
        sws_scale(Context.get(), frame.data, frame.linesize, 0, frame.height, &rows, &length);
        // The decoder's top row goes to the highest y of the picture, so the rows are turned over
        // while they are copied.
        for (int y = 0; y < frame.height; y++)
            std::memcpy(picture.At(0, frame.height - 1 - y), rows + static_cast<ptrdiff_t>(y) * length,
                        size_t{4} * static_cast<size_t>(frame.width));
        picture.IsPremultiplied = true;
        return picture;
    }

    // Films that do not name their colour space are judged by height: 720 rows or more count as
    // BT.709, fewer as BT.601. The range is full only if the frame says so.
    void SetColours(const AVFrame& frame) const {
        constexpr int FirstLarge = 720, One = 1 << 16;
        int space = frame.colorspace != AVCOL_SPC_UNSPECIFIED ? frame.colorspace
                    : frame.height >= FirstLarge              ? SWS_CS_ITU709
                                                              : SWS_CS_ITU601;
        const int* from = sws_getCoefficients(space);
        sws_setColorspaceDetails(Context.get(), from, frame.color_range == AVCOL_RANGE_JPEG,
                                 sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, One, One);
    }
};

struct MediaFile::Resampler {
    Own<SwrContext> Context;
    int Rate = 0;
    int Format = -1;
    int Channels = 0;

    std::vector<int16_t> Convert(const AVFrame& frame) {
        // Sound may change its form within a stream. The first values of Rate, Format and Channels
        // fit no real frame, so the first call begins too.
        if (frame.sample_rate != Rate || frame.format != Format || frame.ch_layout.nb_channels != Channels)
            Begin(frame);
        // An upper bound in frames, including what the resampler still holds back; the vector is
        // cut to the true count afterwards. A failed conversion gives no samples and does not
        // throw.
        int most = swr_get_out_samples(Context.get(), frame.nb_samples);
        std::vector<int16_t> samples(static_cast<size_t>(std::max(0, most) * SoundFormat.Channels));
        auto* to = reinterpret_cast<uint8_t*>(samples.data());
        int count =
            swr_convert(Context.get(), &to, most, const_cast<const uint8_t**>(frame.extended_data), frame.nb_samples);
        samples.resize(static_cast<size_t>(std::max(0, count) * SoundFormat.Channels));
        return samples;
    }

    void Begin(const AVFrame& frame) {
        Rate = frame.sample_rate;
        Format = frame.format;
        Channels = frame.ch_layout.nb_channels;
        AVChannelLayout from = frame.ch_layout, to;
        // Channels without known places cannot be mixed, so the usual layout for their number is
        // assumed, such as stereo for two.
        if (from.order == AV_CHANNEL_ORDER_UNSPEC)
            av_channel_layout_default(&from, Channels);
        av_channel_layout_default(&to, SoundFormat.Channels);
        SwrContext* context = nullptr;
        swr_alloc_set_opts2(&context, &to, AV_SAMPLE_FMT_S16, SoundFormat.Rate, &from,
                            static_cast<AVSampleFormat>(Format), Rate, 0, nullptr);
        Context.reset(context);
        Demand(context ? swr_init(context) : AVERROR(ENOMEM), "The film's sound cannot be decoded");
    }
};

MediaFile::MediaFile(MediaPlace place)
    : _scaler(std::make_unique<Scaler>()), _resampler(std::make_unique<Resampler>()) {
    // What matters is told by exceptions.
    av_log_set_level(AV_LOG_QUIET);
    // Both streams must be turned on before the first packet is read, or packets of the later one
    // would be thrown away. The tracks keep references to the input, so it comes first.
    _input = std::make_unique<Input>(std::move(place));
    const AVStream* images = _input->Use(AVMEDIA_TYPE_VIDEO);
    if (!images)
        throw std::runtime_error("The film has no pictures");
    _images = std::make_unique<Track>(*_input, *images);
    if (const AVStream* sound = _input->Use(AVMEDIA_TYPE_AUDIO))
        _sound = std::make_unique<Track>(*_input, *sound);
}

// Stands here because the unique_ptrs need the full types of Input, Track, Scaler and Resampler,
// which the header only declares.
MediaFile::~MediaFile() = default;

std::optional<MediaFile::Image> MediaFile::NextImage() {
    constexpr double Tolerance = 1e-3;
    while (const AVFrame* frame = _images->Next()) {
        // After a move to 2.0 at 25 pictures a second, the one from 1.96 to 2.0 is skipped and the
        // one from 2.0 to 2.04 returned. The tolerance absorbs rounding of the end. Skipped frames
        // are decoded, as later ones build on them, but not scaled.
        if (_images->End() > _skipsUntil + Tolerance)
            return Image{_images->Start(), _images->End(), _scaler->Scale(*frame)};
    }
    return std::nullopt;
}

std::optional<MediaFile::Sound> MediaFile::NextSound() {
    // Nothing is skipped here: after a move, pieces from before the wanted moment come too, with
    // their own start.
    const AVFrame* frame = _sound ? _sound->Next() : nullptr;
    if (!frame)
        return std::nullopt;
    return Sound{_sound->Start(), _resampler->Convert(*frame)};
}

void MediaFile::MoveTo(double seconds) {
    _skipsUntil = seconds;
    _input->MoveTo(seconds);
    _images->Forget();
    if (_sound)
        _sound->Forget();
}
