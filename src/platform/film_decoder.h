// A film file taken apart: what it holds, piece by piece, in the order in which it is stored.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "platform/platform.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVPacket;
struct SwrContext;
struct SwsContext;

namespace plat {

struct FilmPicture
{
    std::int64_t time = 0; // ms from the start of the film
    std::shared_ptr<u8> memory;
    Pixels pixels;
};

struct FilmPiece
{
    std::deque<FilmPicture> pictures;
    std::vector<i16> sound; // as SoundStream takes it
};

class FilmDecoder
{
public:
    static std::unique_ptr<FilmDecoder> Open(const std::string& hostPath, bool green6);
    ~FilmDecoder();

    bool HasSound() const { return m_sound != nullptr; }
    u32 FramePeriodMs() const { return m_periodMs; }

    // Adds to the piece what the next bit of the file gives, often nothing. False: that was the end.
    bool Next(FilmPiece&);

private:
    explicit FilmDecoder(bool green6);
    FilmDecoder(const FilmDecoder&) = delete;
    FilmDecoder& operator=(const FilmDecoder&) = delete;

    bool Init(const std::string& hostPath);
    AVCodecContext* OpenStream(int stream);
    void Decode(AVCodecContext*, const AVPacket*, FilmPiece&);
    void AddPicture(const AVFrame&, FilmPiece&);
    void AddSound(const AVFrame&, FilmPiece&);
    std::int64_t TimeOf(const AVFrame&);

    const bool m_green6;
    AVFormatContext* m_file = nullptr;
    AVCodecContext* m_video = nullptr;
    AVCodecContext* m_sound = nullptr;
    AVPacket* m_packet = nullptr;
    AVFrame* m_frame = nullptr;
    AVFrame* m_resampled = nullptr;
    SwsContext* m_scaler = nullptr;
    SwrContext* m_resampler = nullptr;
    int m_videoStream = -1;
    int m_soundStream = -1;
    int m_width = 0;
    int m_height = 0;
    u32 m_periodMs = 0;
    std::int64_t m_lastTime = -1; // of the newest picture; -1: none yet
};

} // namespace plat
