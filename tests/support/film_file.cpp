#include "support/film_file.h"

#include <algorithm>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace {

constexpr int k_SoundRate = 22050;

int Check(int result)
{
    if (result < 0)
        throw std::runtime_error("the film cannot be written");
    return result;
}

void Fill(AVFrame& frame, plat::u32 colour)
{
    const int red = colour >> 16 & 0xff, green = colour >> 8 & 0xff, blue = colour & 0xff;
    const int planes[] = { 16 + (66 * red + 129 * green + 25 * blue + 128) / 256,
        128 + (-38 * red - 74 * green + 112 * blue + 128) / 256,
        128 + (112 * red - 94 * green - 18 * blue + 128) / 256 };
    for (int i = 0; i < 3; ++i)
        std::fill_n(frame.data[i], frame.linesize[i] * frame.height / (i ? 2 : 1), static_cast<plat::u8>(planes[i]));
}

class FilmWriter
{
public:
    FilmWriter(const std::string& path, const FilmRecipe& recipe)
        : m_recipe(recipe)
    {
        Check(avformat_alloc_output_context2(&m_file, nullptr, "avi", path.c_str()));
        m_file->flags |= AVFMT_FLAG_BITEXACT;
        AddPictures();
        if (recipe.soundMs > 0)
            AddSound();
        Check(avio_open(&m_file->pb, path.c_str(), AVIO_FLAG_WRITE));
        Check(avformat_write_header(m_file, nullptr));
    }

    ~FilmWriter()
    {
        avio_closep(&m_file->pb);
        avcodec_free_context(&m_encoder);
        av_packet_free(&m_packet);
        av_frame_free(&m_frame);
        avformat_free_context(m_file);
    }

    void Write()
    {
        int soundMs = 0;
        for (std::size_t i = 0; i < m_recipe.colours.size(); ++i) {
            Fill(*m_frame, m_recipe.colours[i]);
            m_frame->pts = static_cast<std::int64_t>(i);
            Check(avcodec_send_frame(m_encoder, m_frame));
            TakePackets();
            const int nextMs = static_cast<int>(i + 1) * 1000 / m_recipe.picturesPerSecond;
            WriteTone(soundMs, std::min(nextMs, m_recipe.soundMs));
            soundMs = std::min(nextMs, m_recipe.soundMs);
        }
        Check(avcodec_send_frame(m_encoder, nullptr));
        TakePackets();
        WriteTone(soundMs, m_recipe.soundMs);
        Check(av_write_trailer(m_file));
    }

private:
    void AddPictures()
    {
        m_pictures = avformat_new_stream(m_file, nullptr);
        m_encoder = avcodec_alloc_context3(avcodec_find_encoder(AV_CODEC_ID_MPEG4));
        m_encoder->width = m_recipe.width;
        m_encoder->height = m_recipe.height;
        m_encoder->pix_fmt = AV_PIX_FMT_YUV420P;
        m_encoder->time_base = { 1, m_recipe.picturesPerSecond };
        m_encoder->gop_size = 1;
        m_encoder->flags |= AV_CODEC_FLAG_QSCALE | AV_CODEC_FLAG_BITEXACT;
        m_encoder->global_quality = 2 * FF_QP2LAMBDA;
        Check(avcodec_open2(m_encoder, m_encoder->codec, nullptr));
        Check(avcodec_parameters_from_context(m_pictures->codecpar, m_encoder));
        m_pictures->time_base = m_encoder->time_base;
        m_pictures->avg_frame_rate = { m_recipe.picturesPerSecond, 1 };

        m_frame->format = m_encoder->pix_fmt;
        m_frame->width = m_recipe.width;
        m_frame->height = m_recipe.height;
        m_frame->quality = m_encoder->global_quality;
        Check(av_frame_get_buffer(m_frame, 0));
    }

    void AddSound()
    {
        m_sound = avformat_new_stream(m_file, nullptr);
        AVCodecParameters& parameters = *m_sound->codecpar;
        parameters.codec_type = AVMEDIA_TYPE_AUDIO;
        parameters.codec_id = AV_CODEC_ID_PCM_U8;
        parameters.format = AV_SAMPLE_FMT_U8;
        parameters.sample_rate = k_SoundRate;
        parameters.ch_layout = AV_CHANNEL_LAYOUT_MONO;
        parameters.bits_per_coded_sample = 8;
        parameters.block_align = 1;
        parameters.bit_rate = 8 * k_SoundRate;
        m_sound->time_base = { 1, k_SoundRate };
    }

    void TakePackets()
    {
        while (avcodec_receive_packet(m_encoder, m_packet) >= 0) {
            m_packet->stream_index = m_pictures->index;
            m_packet->duration = 1;
            av_packet_rescale_ts(m_packet, m_encoder->time_base, m_pictures->time_base);
            Check(av_interleaved_write_frame(m_file, m_packet));
        }
    }

    void WriteTone(int fromMs, int toMs)
    {
        const int from = fromMs * k_SoundRate / 1000, to = toMs * k_SoundRate / 1000;
        if (!m_sound || from >= to)
            return;
        Check(av_new_packet(m_packet, to - from));
        for (int i = from; i < to; ++i)
            m_packet->data[i - from] = i / 25 % 2 ? 192 : 64;
        m_packet->stream_index = m_sound->index;
        m_packet->pts = m_packet->dts = from;
        m_packet->duration = to - from;
        av_packet_rescale_ts(m_packet, { 1, k_SoundRate }, m_sound->time_base);
        Check(av_interleaved_write_frame(m_file, m_packet));
    }

    const FilmRecipe& m_recipe;
    AVFormatContext* m_file = nullptr;
    AVStream* m_pictures = nullptr;
    AVStream* m_sound = nullptr;
    AVCodecContext* m_encoder = nullptr;
    AVPacket* m_packet = av_packet_alloc();
    AVFrame* m_frame = av_frame_alloc();
};

} // namespace

void WriteFilm(const std::filesystem::path& path, const FilmRecipe& recipe)
{
    FilmWriter(path.string(), recipe).Write();
}
