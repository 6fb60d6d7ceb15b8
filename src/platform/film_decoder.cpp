/*
 * Decodes an AVI file through FFmpeg into 16-bit pictures and stereo samples at 44100 Hz. Open
 * makes the object and lets Init open the file and its decoders; then each call of Next reads one
 * packet, and Decode passes the resulting frames to AddPicture or AddSound, which append to the
 * caller's FilmPiece. The packet, the frames, the converters and the last picture's time are
 * reused from call to call, so one caller at a time must take the film in order.
 */
#include "platform/film_decoder.h"

#include <algorithm>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/imgutils.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace plat {

namespace {

constexpr int k_SoundRate = 44100;
constexpr int k_SlowestSound = 1000; // Hz; a damaged rate would stretch one packet to hours
constexpr int k_FastestSound = 384000;
constexpr int k_LargestSide = 4096; // pixels
constexpr int k_RowAlignment = 64;  // bytes, for the fast paths of the conversion
// 25 pictures a second, for files that state no usable rate.
constexpr u32 k_UsualPeriodMs = 40;
constexpr u32 k_LongestPeriodMs = 1000;
constexpr std::int64_t k_LongestPictureMs = 10000; // a longer one comes from a damaged time stamp

// Remarks about damaged films are not for the player's terminal. A host that chose a level keeps it.
void QuietTheLibraries()
{
    // AV_LOG_INFO is the library's default, so another level must have been chosen. The level
    // holds for the whole process.
    if (av_log_get_level() == AV_LOG_INFO)
        av_log_set_level(AV_LOG_QUIET);
}

u32 PeriodMs(const AVStream& stream)
{
    const AVRational rate = stream.avg_frame_rate.num > 0 ? stream.avg_frame_rate : stream.r_frame_rate;
    if (rate.num <= 0 || rate.den <= 0)
        return k_UsualPeriodMs;
    // 30000/1001 pictures a second give 1001000 / 30000, cut to 33 ms. The lower limit of 1 keeps
    // the time in TimeOf moving for rates above 1000.
    return static_cast<u32>(std::clamp<std::int64_t>(1000LL * rate.den / rate.num, 1, k_LongestPeriodMs));
}

} // namespace

FilmDecoder::FilmDecoder(bool green6)
    : m_green6(green6)
{ }

FilmDecoder::~FilmDecoder()
{
    // These calls accept null pointers, so Open can drop a decoder whose Init stopped halfway.
    swr_free(&m_resampler);
    sws_freeContext(m_scaler);
    av_frame_free(&m_resampled);
    av_frame_free(&m_frame);
    av_packet_free(&m_packet);
    avcodec_free_context(&m_sound);
    avcodec_free_context(&m_video);
    avformat_close_input(&m_file);
}

std::unique_ptr<FilmDecoder> FilmDecoder::Open(const std::string& hostPath, bool green6)
{
    QuietTheLibraries();
    std::unique_ptr<FilmDecoder> decoder(new FilmDecoder(green6));
    return decoder->Init(hostPath) ? std::move(decoder) : nullptr;
}

bool FilmDecoder::Init(const std::string& hostPath)
{
    m_packet = av_packet_alloc();
    m_frame = av_frame_alloc();
    m_resampled = av_frame_alloc();
    m_resampler = swr_alloc();
    if (!m_packet || !m_frame || !m_resampled || !m_resampler)
        return false;

    // One format and one protocol: a file made to look like a play list must not reach other files or the network.
    const std::string url = "file:" + hostPath;
    if (avformat_open_input(&m_file, url.c_str(), av_find_input_format("avi"), nullptr) < 0
        || avformat_find_stream_info(m_file, nullptr) < 0)
        return false;

    m_videoStream = av_find_best_stream(m_file, AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
    // A film without a picture that can be decoded is refused, whereas sound may be missing.
    if (m_videoStream < 0 || !(m_video = OpenStream(m_videoStream)))
        return false;
    m_width = m_video->width;
    m_height = m_video->height;
    // Bounds the memory for one picture: 4096 by 4096 pixels of two bytes are 32 MiB.
    if (m_width < 1 || m_height < 1 || m_width > k_LargestSide || m_height > k_LargestSide)
        return false;
    m_periodMs = PeriodMs(*m_file->streams[m_videoStream]);

    // Naming the picture's stream prefers sound that belongs with it. Without a stream or a
    // decoder for it, m_sound is null and the film plays silently.
    m_soundStream = av_find_best_stream(m_file, AVMEDIA_TYPE_AUDIO, -1, m_videoStream, nullptr, 0);
    if (m_soundStream >= 0)
        m_sound = OpenStream(m_soundStream);
    return true;
}

AVCodecContext* FilmDecoder::OpenStream(int stream)
{
    const AVCodecParameters* parameters = m_file->streams[stream]->codecpar;
    const AVCodec* codec = avcodec_find_decoder(parameters->codec_id);
    AVCodecContext* context = codec ? avcodec_alloc_context3(codec) : nullptr;
    if (!context)
        return nullptr;

    context->pkt_timebase = m_file->streams[stream]->time_base;
    // The size checked in Init is only the one stated at the start; this limit also holds for
    // frames that change size later.
    context->max_pixels = std::int64_t { k_LargestSide } * k_LargestSide;
    // Freeing also sets the pointer to null, so a failure returns null below.
    if (avcodec_parameters_to_context(context, parameters) < 0 || avcodec_open2(context, codec, nullptr) < 0)
        avcodec_free_context(&context);
    return context;
}

// False means that nothing more can be read, but the piece may still hold the last pictures and
// sound, so the caller has to use it either way. True may come with an empty piece, as when the
// packet belongs to another stream.
bool FilmDecoder::Next(FilmPiece& piece)
{
    if (av_read_frame(m_file, m_packet) < 0) {
        Decode(m_video, nullptr, piece);
        if (m_sound)
            Decode(m_sound, nullptr, piece);
        return false;
    }
    if (m_packet->stream_index == m_videoStream)
        Decode(m_video, m_packet, piece);
    else if (m_sound && m_packet->stream_index == m_soundStream)
        Decode(m_sound, m_packet, piece);
    av_packet_unref(m_packet);
    return true;
}

// A null packet brings out what the decoder still holds. Damaged packets are left out.
void FilmDecoder::Decode(AVCodecContext* context, const AVPacket* packet, FilmPiece& piece)
{
    avcodec_send_packet(context, packet);
    // One packet may give no frame or several. Taking them all leaves the decoder ready for the
    // next packet.
    while (avcodec_receive_frame(context, m_frame) >= 0) {
        if (context == m_video)
            AddPicture(*m_frame, piece);
        else
            AddSound(*m_frame, piece);
        av_frame_unref(m_frame);
    }
}

void FilmDecoder::AddPicture(const AVFrame& frame, FilmPiece& piece)
{
    const AVPixelFormat format = m_green6 ? AV_PIX_FMT_RGB565LE : AV_PIX_FMT_RGB555LE;
    // Keeps the scaler while the frames stay alike and builds another when their size or format
    // changes. The output keeps the size found in Init.
    m_scaler = sws_getCachedContext(m_scaler, frame.width, frame.height, static_cast<AVPixelFormat>(frame.format),
        m_width, m_height, format, SWS_BILINEAR | SWS_ACCURATE_RND, nullptr, nullptr, nullptr);
    if (!m_scaler)
        return;

    u8* rows[4] = {};
    int pitches[4] = {};
    // Rows are padded to the alignment: 100 pixels take 200 bytes but lie 256 apart, so readers
    // must step by the pitch.
    if (av_image_alloc(rows, pitches, m_width, m_height, format, k_RowAlignment) < 0)
        return;
    FilmPicture picture;
    // Handed over before the conversion, so the early return below frees it too.
    picture.memory.reset(rows[0], [](u8* memory) { av_free(memory); });
    if (sws_scale(m_scaler, frame.data, frame.linesize, 0, frame.height, rows, pitches) <= 0)
        return;

    // Asked for only after the conversion worked, since TimeOf moves m_lastTime on.
    picture.time = TimeOf(frame);
    picture.pixels = { rows[0], pitches[0], static_cast<u32>(m_width), static_cast<u32>(m_height), m_green6 };
    piece.pictures.push_back(std::move(picture));
}

// Always later than the picture before, whatever a damaged file says.
std::int64_t FilmDecoder::TimeOf(const AVFrame& frame)
{
    const AVStream& stream = *m_file->streams[m_videoStream];
    // Times count from the stream's own start, which need not be zero.
    const std::int64_t start = stream.start_time == AV_NOPTS_VALUE ? 0 : stream.start_time;
    const std::int64_t next = m_lastTime < 0 ? 0 : m_lastTime + m_periodMs;

    std::int64_t time = next;
    if (frame.best_effort_timestamp != AV_NOPTS_VALUE)
        time = av_rescale_q(frame.best_effort_timestamp - start, stream.time_base, { 1, 1000 });
    // With the last picture at 400 ms and a period of 40, next is 440. Stamps of 390 or 20000
    // become 440, while 900 is kept as a long picture.
    if (time <= m_lastTime || time > next + k_LongestPictureMs)
        time = next;
    return m_lastTime = time;
}

void FilmDecoder::AddSound(const AVFrame& frame, FilmPiece& piece)
{
    if (frame.sample_rate < k_SlowestSound || frame.sample_rate > k_FastestSound)
        return;

    // Set for each frame, because av_frame_unref at the end clears them.
    m_resampled->format = AV_SAMPLE_FMT_S16;
    m_resampled->sample_rate = k_SoundRate;
    m_resampled->ch_layout = AV_CHANNEL_LAYOUT_STEREO;
    // The first call sets up the resampler from the two frames and allocates the output.
    int result = swr_convert_frame(m_resampler, m_resampled, &frame);
    if (result < 0) { // the film's sound goes on in another format
        // Closing drops the old setup, so the second try is set up from this frame.
        swr_close(m_resampler);
        result = swr_convert_frame(m_resampler, m_resampled, &frame);
    }
    if (result >= 0) {
        const auto* samples = reinterpret_cast<const i16*>(m_resampled->data[0]);
        // nb_samples counts per channel, and left and right alternate: 1024 of them are 2048
        // values.
        piece.sound.insert(piece.sound.end(), samples, samples + 2 * m_resampled->nb_samples);
    }
    av_frame_unref(m_resampled);
}

} // namespace plat
