/*
 * Encodes pictures as MPEG-4 with libavcodec and writes them, with plain 8-bit sound beside them,
 * into an AVI file with libavformat. The constructor sets up the streams and writes the header;
 * each picture is then converted, numbered and encoded, while sound goes to the file as it is.
 * Finish has to be the last call: it fetches what the encoder still holds and writes the trailer,
 * which the destructor does not do.
 */
#include "packer/film_writer.h"

#include <algorithm>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

// The libraries report errors as negative numbers; zero and above pass through.
static int Check(int result)
{
    if (result < 0)
        throw std::runtime_error("the film cannot be written");
    return result;
}

// The two streams belong to file and go with it; the other pointers are freed one by one. sound
// stays null in a film without sound.
struct FilmWriter::Encoder
{
    Encoder(const std::string& path, const FilmFormat& format);
    ~Encoder();

    void AddPictures(const FilmFormat& format);
    void AddSound();
    void TakePackets();

    AVFormatContext* file = nullptr;
    AVStream* pictures = nullptr;
    AVStream* sound = nullptr;
    AVCodecContext* context = nullptr;
    SwsContext* scaler = nullptr;
    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    // These are also the next time stamps, counted in pictures and in samples.
    std::int64_t pictureCount = 0, sampleCount = 0;
};

FilmWriter::Encoder::Encoder(const std::string& path, const FilmFormat& format)
{
    // The format is named outright, so the path may end in something other than .avi.
    Check(avformat_alloc_output_context2(&file, nullptr, "avi", path.c_str()));
    // Keeps changing data such as version marks out of the file, so that it depends less on the
    // library that wrote it.
    file->flags |= AVFMT_FLAG_BITEXACT;
    AddPictures(format);
    if (format.hasSound)
        AddSound();
    Check(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE));
    // The header describes the streams, so both must have been added by now.
    Check(avformat_write_header(file, nullptr));
}

FilmWriter::Encoder::~Encoder()
{
    // Comes first, because pb is a field of file, which is freed last.
    avio_closep(&file->pb);
    sws_freeContext(scaler);
    avcodec_free_context(&context);
    av_packet_free(&packet);
    av_frame_free(&frame);
    avformat_free_context(file);
}

void FilmWriter::Encoder::AddPictures(const FilmFormat& format)
{
    pictures = avformat_new_stream(file, nullptr);
    context = avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_MPEG4));
    context->width = format.width;
    context->height = format.height;
    context->pix_fmt = AV_PIX_FMT_YUV420P;
    // One tick is one picture, so a picture's number is its time stamp: at 20 a second, number 40
    // is shown at 2 seconds.
    context->time_base = { 1, format.picturesPerSecond };
    context->gop_size = format.wholeEvery;
    context->flags |= AV_CODEC_FLAG_QSCALE | AV_CODEC_FLAG_BITEXACT;
    // A fixed quality instead of a bit rate, in the library's finer unit: 3 becomes 3 * 118 = 354.
    context->global_quality = format.quality * FF_QP2LAMBDA;
    Check(avcodec_open2(context, context->codec, nullptr));
    // Copied after opening, when the encoder has settled its parameters.
    Check(avcodec_parameters_from_context(pictures->codecpar, context));
    pictures->time_base = context->time_base;
    pictures->avg_frame_rate = { format.picturesPerSecond, 1 };

    frame->format = context->pix_fmt;
    frame->width = format.width;
    frame->height = format.height;
    frame->quality = context->global_quality;
    // Takes its size and layout from the fields set just above.
    Check(av_frame_get_buffer(frame, 0));
    // Both sizes are equal, so this changes just the pixel format, from RGB to YUV with halved
    // colour planes.
    scaler = sws_getContext(format.width, format.height, AV_PIX_FMT_RGB24, format.width, format.height,
        context->pix_fmt, SWS_BILINEAR | SWS_ACCURATE_RND | SWS_BITEXACT, nullptr, nullptr, nullptr);
}

void FilmWriter::Encoder::AddSound()
{
    sound = avformat_new_stream(file, nullptr);
    // No encoder fills these in, because the samples are stored as they come.
    AVCodecParameters& parameters = *sound->codecpar;
    parameters.codec_type = AVMEDIA_TYPE_AUDIO;
    parameters.codec_id = AV_CODEC_ID_PCM_U8;
    parameters.format = AV_SAMPLE_FMT_U8;
    parameters.sample_rate = k_SoundRate;
    parameters.ch_layout = AV_CHANNEL_LAYOUT_MONO;
    parameters.bits_per_coded_sample = 8;
    // One channel of one byte: a block is 1 byte, and a second takes 8 * 22050 = 176400 bits.
    parameters.block_align = 1;
    parameters.bit_rate = 8 * k_SoundRate;
    sound->time_base = { 1, k_SoundRate };
}

void FilmWriter::Encoder::TakePackets()
{
    // A negative result is also the normal end: the encoder wants another picture, or has been
    // emptied.
    while (avcodec_receive_packet(context, packet) >= 0) {
        packet->stream_index = pictures->index;
        packet->duration = 1;
        // Writing the header may have changed the stream's time base. The duration is converted
        // along, so it is set before this.
        av_packet_rescale_ts(packet, context->time_base, pictures->time_base);
        // Takes over the packet's data and leaves the packet blank for its next use.
        Check(av_interleaved_write_frame(file, packet));
    }
}

// ---- the writer ---------------------------------------------------------------------------------------------------

FilmWriter::FilmWriter(const std::filesystem::path& path, const FilmFormat& format)
    : m_encoder(std::make_unique<Encoder>(path, format))
{ }

// Stands here because unique_ptr needs the complete Encoder to delete it.
FilmWriter::~FilmWriter() = default;

void FilmWriter::AddPicture(std::span<const u8> rgb)
{
    Encoder& to = *m_encoder;
    // The encoder may still hold the buffer of the last picture; in that case the frame gets a new
    // one.
    Check(av_frame_make_writable(to.frame));
    const u8* rows[] = { rgb.data() };
    // Rows follow each other without gaps: at 640 by 360 a row is 1920 bytes and rgb must hold
    // 691200.
    const int pitch[] = { to.frame->width * 3 };
    sws_scale(to.scaler, rows, pitch, 0, to.frame->height, to.frame->data, to.frame->linesize);
    to.frame->pts = to.pictureCount++;
    Check(avcodec_send_frame(to.context, to.frame));
    to.TakePackets();
}

void FilmWriter::AddSound(std::span<const u8> samples)
{
    Encoder& to = *m_encoder;
    // Lets a caller pass nothing for a film without sound, whose sound stream is null.
    if (samples.empty())
        return;
    Check(av_new_packet(to.packet, static_cast<int>(samples.size())));
    std::ranges::copy(samples, to.packet->data);
    to.packet->stream_index = to.sound->index;
    to.packet->pts = to.packet->dts = to.sampleCount;
    to.packet->duration = static_cast<std::int64_t>(samples.size());
    // The next piece starts where this one ends: after 1102 samples its time stamp is 1102.
    to.sampleCount += to.packet->duration;
    av_packet_rescale_ts(to.packet, { 1, k_SoundRate }, to.sound->time_base);
    Check(av_interleaved_write_frame(to.file, to.packet));
}

void FilmWriter::Finish()
{
    // A null picture tells the encoder that no more will come, so that it gives out what it held
    // back.
    Check(avcodec_send_frame(m_encoder->context, nullptr));
    m_encoder->TakePackets();
    Check(av_write_trailer(m_encoder->file));
}
