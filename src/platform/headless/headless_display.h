#pragma once

#include "platform/headless/journal.h"

namespace plat {

// What the player sees: the rectangles that the program reported as changed, and only those.
class Picture
{
public:
    u32 GetWidth() const;
    u32 GetHeight() const;
    u16 GetPixel(i32 x, i32 y) const;             // as it lies in memory; 0 outside
    u32 GetColor(i32 x, i32 y) const;             // 0xRRGGBB
    bool Save(const std::string& hostPath) const; // as PNG

    u64 GetUpdates() const; // how often something was reported as changed
    u64 GetCopied() const;  // pixels in all that was reported

private:
    friend class HeadlessScreen;

    void Begin(const Mode&, bool green6);
    u32 Copy(const Pixels&, Rect); // returns a checksum of what was copied

    mutable std::mutex m_mutex;
    u32 m_width = 0, m_height = 0;
    bool m_green6 = true;
    std::vector<u16> m_pixels;
    u64 m_updates = 0, m_copied = 0;
};

class HeadlessDisplay : public Display
{
public:
    struct Options
    {
        bool green6 = true;
        bool refuses = false;
        u32 level = 0x600;
        u32 offeredDepth = 16;
        std::vector<Adapter> adapters = { { "display", "Main Display", true, 0x500, 64u << 20,
            { { 640, 480, 16 }, { 800, 600, 16 }, { 1024, 768, 16 }, { 640, 480, 32 }, { 800, 600, 32 },
                { 1024, 768, 32 } } } };
    };

    HeadlessDisplay(Journal& journal, Options options);

    u32 Level() const override { return m_options.level; }
    u32 OfferedDepth(bool) const override { return m_options.offeredDepth; }
    std::vector<Adapter> Adapters() const override { return m_options.adapters; }
    std::unique_ptr<Screen> Open(WindowId, const Mode&, bool exclusive) override;

    const Picture& GetPicture() const { return m_picture; } // the last one stays after its screen was closed

private:
    Journal& m_journal;
    const Options m_options;
    Picture m_picture;
};

} // namespace plat
