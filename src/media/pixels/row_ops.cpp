#include "media/pixels/row_ops.h"

// Plain loops without branches, which the compiler turns into vector code.
#define INLINE [[gnu::always_inline]] inline

namespace {

template <class Pixel>
INLINE void CopyKeyedRow(Pixel* __restrict to, const Pixel* __restrict from, std::size_t count, Pixel key)
{
    for (std::size_t i = 0; i < count; ++i)
        to[i] = from[i] == key ? to[i] : from[i];
}

// The sum of two channels is twice what they share and once what differs. Halving what differs would carry the lowest
// bit of each channel into its neighbour, so those bits are left out.
struct HalfMasks
{
    explicit HalfMasks(PixelFormat format)
        : used(format == PixelFormat::Rgb555 ? 0x7FFF : 0xFFFF)
        , halved(format == PixelFormat::Rgb555 ? 0x7BDE : 0xF7DE)
    { }

    u16 Mean(u16 a, u16 b) const { return static_cast<u16>((a & b & used) + (((a ^ b) & halved) >> 1)); }

    u16 used, halved;
};

// Every intermediate value fits 16 bits: 63 x 32 at most.
INLINE u16 Mix(u32 source, u32 target, u16 weight)
{
    return static_cast<u16>(static_cast<u16>(source * (32u - weight) + target * weight) >> 5);
}

INLINE void HalfBlendRow(u16* __restrict to, const u16* __restrict from, std::size_t count, PixelFormat format)
{
    const HalfMasks masks(format);
    for (std::size_t i = 0; i < count; ++i)
        to[i] = masks.Mean(from[i], to[i]);
}

INLINE void HalfBlendKeyedRow(
    u16* __restrict to, const u16* __restrict from, std::size_t count, u16 key, PixelFormat format)
{
    const HalfMasks masks(format);
    for (std::size_t i = 0; i < count; ++i)
        to[i] = from[i] == key ? to[i] : masks.Mean(from[i], to[i]);
}

template <int RedShift, u16 GreenMask>
INLINE void AlphaBlendRow(u16* __restrict to, const u16* __restrict from, const u8* __restrict alpha, std::size_t count)
{
    for (std::size_t i = 0; i < count; ++i) {
        const u16 s = from[i], d = to[i];
        const u8 inverse = static_cast<u8>(255 - alpha[i]) >> 3;
        const u16 weight = static_cast<u8>(inverse + (inverse == 31)); // of the target: 0 copies, 32 keeps
        const u16 red = Mix(s >> RedShift & 31, d >> RedShift & 31, weight);
        const u16 green = Mix(s >> 5 & GreenMask, d >> 5 & GreenMask, weight);
        const u16 blue = Mix(s & 31, d & 31, weight);
        u16 mixed = static_cast<u16>(red << RedShift | green << 5 | blue);
        // A pixel that is taken whole keeps the bit that 5-5-5 does not use.
        if constexpr (RedShift == 10)
            mixed |= (weight == 0 ? s : weight == 32 ? d : u16 { 0 }) & 0x8000;
        to[i] = mixed;
    }
}

// The same loop is compiled twice: for every machine, and for those with registers of 32 bytes.
#ifdef __x86_64__
const bool k_HasWideRegisters = __builtin_cpu_supports("avx2");

template <auto Row, class... Args> [[gnu::target("avx2")]] void RunWide(Args... args)
{
    Row(args...);
}
#else
constexpr bool k_HasWideRegisters = false;

template <auto Row, class... Args> void RunWide(Args...) { }
#endif

template <auto Row, class... Args> void Run(Args... args)
{
    if (k_HasWideRegisters)
        RunWide<Row>(args...);
    else
        Row(args...);
}

} // namespace

namespace row {

void CopyKeyed(u8* to, const u8* from, std::size_t count, u8 key)
{
    Run<CopyKeyedRow<u8>>(to, from, count, key);
}

void CopyKeyed(u16* to, const u16* from, std::size_t count, u16 key)
{
    Run<CopyKeyedRow<u16>>(to, from, count, key);
}

void HalfBlend(u16* to, const u16* from, std::size_t count, PixelFormat format)
{
    Run<HalfBlendRow>(to, from, count, format);
}

void HalfBlendKeyed(u16* to, const u16* from, std::size_t count, u16 key, PixelFormat format)
{
    Run<HalfBlendKeyedRow>(to, from, count, key, format);
}

void AlphaBlend(u16* to, const u16* from, const u8* alpha, std::size_t count, PixelFormat format)
{
    if (format == PixelFormat::Rgb555)
        Run<AlphaBlendRow<10, 31>>(to, from, alpha, count);
    else
        Run<AlphaBlendRow<11, 63>>(to, from, alpha, count);
}

} // namespace row
