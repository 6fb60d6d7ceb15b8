#include "platform/film.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>

#include "platform/film_decoder.h"

namespace plat {

namespace {

using i64 = std::int64_t;

constexpr i64 k_SoundRate = 44100;
constexpr i64 k_SoundAheadMs = 300;
constexpr i64 k_SoundDriftMs = 80; // more than this between picture and sound is noticed
constexpr std::size_t k_PicturesAhead = 4;
constexpr std::size_t k_MostPicturesAhead = 50; // where the file stores its sound far behind the pictures
constexpr auto k_ThreadPeriod = std::chrono::milliseconds(20);
constexpr i32 k_Silence = -10000;

class FilePlayer final : public Film
{
public:
    FilePlayer(const std::string& path, bool green6, std::unique_ptr<FilmDecoder> decoder, Sound& sound,
        const Clock& clock, Decoding decoding)
        : m_path(path)
        , m_green6(green6)
        , m_clock(clock)
        , m_ahead(decoding == Decoding::Ahead)
        , m_hasSound(decoder->HasSound())
        , m_periodMs(decoder->FramePeriodMs())
        , m_decoder(std::move(decoder))
    {
        if (m_hasSound)
            m_stream = sound.MakeStream();
        if (m_ahead)
            m_thread = std::thread([this] { DecodeAhead(); });
    }

    ~FilePlayer() override
    {
        if (!m_thread.joinable())
            return;
        {
            std::lock_guard lock(m_mutex);
            m_quit = true;
        }
        m_wake.notify_one();
        m_thread.join();
    }

    bool Run() override
    {
        std::lock_guard lock(m_mutex);
        if (m_running)
            return true;
        m_running = true;
        m_since = m_clock.NowMs();
        if (m_stream)
            m_stream->Run();
        m_wake.notify_one();
        return true;
    }

    void Halt() override
    {
        std::lock_guard lock(m_mutex);
        m_position = Position();
        m_running = false;
        if (m_stream)
            m_stream->Halt();
    }

    void Rewind() override
    {
        std::lock_guard lock(m_mutex);
        m_position = 0;
        m_since = m_clock.NowMs();
        m_pictures.clear();
        m_end = 0;
        m_soundWritten = 0;
        m_decoded = false;
        m_startAgain = true;
        ++m_pass;
        if (m_stream)
            m_stream->Clear();
        m_wake.notify_one();
    }

    bool AtEnd() const override
    {
        std::lock_guard lock(m_mutex);
        return m_decoded && Position() >= m_end;
    }

    u32 FramePeriodMs() const override { return m_periodMs; }

    const Pixels* Picture() override
    {
        std::unique_lock lock(m_mutex);
        while (!m_ahead && !m_decoded && (m_pictures.empty() || m_pictures.back().time <= Position()))
            DecodeOnce(lock);

        DropOvertaken();
        if (!m_pictures.empty() && m_pictures.front().time <= Position()) {
            m_shown = std::move(m_pictures.front());
            m_pictures.pop_front();
            m_wake.notify_one();
        }
        return m_shown.memory ? &m_shown.pixels : nullptr;
    }

    bool HasSound() const override { return m_hasSound; }
    i32 Volume() const override { return m_volume; }

    void SetVolume(i32 hundredthsOfDecibel) override
    {
        m_volume = std::clamp(hundredthsOfDecibel, k_Silence, 0);
        if (m_stream)
            m_stream->SetVolume(m_volume);
    }

private:
    // What follows down to the data is called with the lock held.

    i64 Position() const { return m_running ? m_position + (m_clock.NowMs() - m_since) : m_position; }

    void DropOvertaken()
    {
        while (m_pictures.size() > 1 && m_pictures[1].time <= Position())
            m_pictures.pop_front();
    }

    bool WantsMore() const
    {
        if (m_decoded || m_pictures.size() >= k_MostPicturesAhead)
            return false;
        return m_pictures.size() < k_PicturesAhead
            || (m_stream && m_stream->Waiting() < k_SoundRate * k_SoundAheadMs / 1000);
    }

    void DecodeAhead()
    {
        std::unique_lock lock(m_mutex);
        while (!m_quit) {
            DropOvertaken();
            if (WantsMore())
                DecodeOnce(lock);
            else if (m_running && !m_decoded)
                m_wake.wait_for(lock, k_ThreadPeriod); // the sound goes on while nobody asks for pictures
            else
                m_wake.wait(lock);
        }
    }

    // Lets go of the lock while it decodes: the decoder belongs to whoever calls this, the thread where there is one.
    void DecodeOnce(std::unique_lock<std::mutex>& lock)
    {
        const u32 pass = m_pass;
        const bool startAgain = std::exchange(m_startAgain, false);
        lock.unlock();
        // Opened anew rather than sought: that needs no index in the file.
        if (startAgain)
            m_decoder = FilmDecoder::Open(m_path, m_green6);
        FilmPiece piece;
        const bool more = m_decoder && m_decoder->Next(piece);
        lock.lock();
        if (pass != m_pass)
            return; // rewound meanwhile

        for (FilmPicture& picture : piece.pictures) {
            m_end = std::max(m_end, picture.time + m_periodMs);
            m_pictures.push_back(std::move(picture));
        }
        WriteSound(piece.sound);
        m_decoded = !more;
    }

    // Keeps the sound beside the pictures when it ran dry or the device's clock runs differently.
    void WriteSound(std::span<const i16> samples)
    {
        if (samples.empty())
            return;
        if (m_stream && m_running) {
            const i64 heard = m_soundWritten - m_stream->Waiting();
            const i64 late = Position() * k_SoundRate / 1000 - heard;
            if (late > k_SoundRate * k_SoundDriftMs / 1000) {
                const i64 skipped = std::min<i64>(late, static_cast<i64>(samples.size() / 2));
                samples = samples.subspan(2 * skipped);
                m_soundWritten += skipped;
            }
        }
        if (m_stream)
            m_stream->Write(samples);
        m_soundWritten += static_cast<i64>(samples.size() / 2);
        m_end = std::max(m_end, m_soundWritten * 1000 / k_SoundRate);
    }

    const std::string m_path;
    const bool m_green6;
    const Clock& m_clock;
    const bool m_ahead;
    const bool m_hasSound;
    const u32 m_periodMs;

    std::unique_ptr<FilmDecoder> m_decoder;
    std::unique_ptr<SoundStream> m_stream;
    i32 m_volume = 0;
    FilmPicture m_shown; // what the caller of Picture() looks at

    mutable std::mutex m_mutex; // guards what follows
    std::condition_variable m_wake;
    std::deque<FilmPicture> m_pictures; // decoded and not yet shown
    i64 m_position = 0;                 // ms, when last halted or rewound
    u32 m_since = 0;                    // the clock at that moment
    i64 m_end = 0;                      // ms, of what is decoded so far
    i64 m_soundWritten = 0;             // pairs of samples
    u32 m_pass = 0;                     // grows with each Rewind
    bool m_running = false;
    bool m_decoded = false;
    bool m_startAgain = false;
    bool m_quit = false;
    std::thread m_thread;
};

} // namespace

std::unique_ptr<Film> OpenFilmFile(
    const std::string& hostPath, bool green6, Sound& sound, const Clock& clock, Decoding decoding)
{
    std::unique_ptr<FilmDecoder> decoder = FilmDecoder::Open(hostPath, green6);
    if (!decoder)
        return nullptr;
    return std::make_unique<FilePlayer>(hostPath, green6, std::move(decoder), sound, clock, decoding);
}

} // namespace plat
