/*
 * Decodes a whole PNG file in memory with libavcodec and copies its rows into a Picture of red,
 * green, blue and alpha. Pictures without alpha become opaque, and other pixel formats are
 * refused.
 */
#include "packer/png_reader.h"

#include "packer/recipes.h"

extern "C" {
#include <libavcodec/avcodec.h>
}

Picture ReadPng(const std::filesystem::path& path)
{
    std::string file = ReadText(path);
    // The decoder may read past the end of its input, so libavcodec asks for this many zero bytes
    // behind it.
    file.append(AV_INPUT_BUFFER_PADDING_SIZE, '\0');

    // Frees all three on every way out, the throw below included.
    struct Decoder
    {
        AVCodecContext* context = avcodec_alloc_context3(avcodec_find_decoder(AV_CODEC_ID_PNG));
        AVPacket* packet = av_packet_alloc();
        AVFrame* frame = av_frame_alloc();
        ~Decoder()
        {
            av_frame_free(&frame);
            av_packet_free(&packet);
            avcodec_free_context(&context);
        }
    } decoder;
    // The packet borrows the bytes of file, which must stay unchanged until decoding is done. Its
    // size leaves out the padding.
    decoder.packet->data = reinterpret_cast<u8*>(file.data());
    decoder.packet->size = static_cast<int>(file.size() - AV_INPUT_BUFFER_PADDING_SIZE);
    const AVFrame& frame = *decoder.frame;
    if (avcodec_open2(decoder.context, nullptr, nullptr) < 0 || avcodec_send_packet(decoder.context, decoder.packet) < 0
        || avcodec_receive_frame(decoder.context, decoder.frame) < 0
        || (frame.format != AV_PIX_FMT_RGBA && frame.format != AV_PIX_FMT_RGB24))
        throw SampleError({ path, 0 }, "is no picture of red, green and blue");

    Picture picture { frame.width, frame.height, {} };
    const int size = frame.format == AV_PIX_FMT_RGBA ? 4 : 3;
    for (int y = 0; y < frame.height; ++y) {
        // Rows may be padded, so each one starts at its linesize and not where the last pixel
        // ended.
        const u8* pixel = frame.data[0] + y * frame.linesize[0];
        for (int x = 0; x < frame.width; ++x, pixel += size)
            picture.pixels.push_back({ pixel[0], pixel[1], pixel[2], size == 4 ? pixel[3] : u8 { 255 } });
    }
    return picture;
}
