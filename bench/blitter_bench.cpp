/*
 * Times the shell's blitter on a 640 by 480 picture of 16-bit pixels, and SDL and pixman on
 * matching jobs. Shell holds the surfaces for the blitter's side, while Sdl builds a wrapped pair,
 * prepares the source once and repeats one call. All pictures are made before the timed loop, and
 * the target is not restored between passes, so a blend works on what the pass before it left. The
 * registrations at the end give rivals the same first half of a name, such as fill/shell and
 * fill/sdl2.
 */
#include "picture.h"

#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <pixman.h>

namespace {

// Read as RGB565 this is red 1, green 2, blue 1.
constexpr std::uint16_t k_Key = 0x0841;
constexpr RECT k_All { 0, 0, k_Width, k_Height };

// A picture with see-through squares, as icons and letters have them.
Picture MakeKeyedPicture()
{
    Picture pixels = MakePicture();
    for (int y = 0; y < k_Height; ++y) {
        for (int x = 0; x < k_Width; ++x) {
            // Squares of 16 pixels, chequered: x 20, y 5 gives 1 + 0, odd, and keeps its noise,
            // while x 20, y 20 gives 1 + 1, even, and takes the key. Half of the 1,200 squares are
            // see-through, so runs along a row change every 16 pixels.
            if ((x / 16 + y / 16) % 2 == 0)
                pixels[static_cast<std::size_t>(y * k_Width + x)] = k_Key;
        }
    }
    return pixels;
}

std::vector<u8> MakeAlpha()
{
    const Picture noise = MakePicture();
    std::vector<u8> alpha(noise.size());
    // Keeps bits 4 to 11 of the pixel: 0x1234 becomes 0x23. MakePicture starts from a fixed value,
    // so each call gives the same alpha.
    std::ranges::transform(noise, alpha.begin(), [](std::uint16_t pixel) { return static_cast<u8>(pixel >> 4); });
    return alpha;
}

// Two pictures in the screen's layout, and the blitter between them.
struct Shell
{
    // Stays the first member: the surfaces below take its address while they are built.
    i32 result = 0;
    Picture fromPixels = MakeKeyedPicture();
    std::vector<u8> alphaPixels = MakeAlpha();
    ozu_DirectSurface to { &result, k_Width, k_Height, 16 };
    // Takes its pixels from the vector above, which must therefore be filled first and not be
    // resized later.
    ozu_Surface from { &result, k_Width, k_Height, 16, 0, fromPixels.data() };
    ozu_Surface alpha { &result, k_Width, k_Height, 8, 0, alphaPixels.data() };
    ozu_Blitter blitter;

    Shell()
    {
        // Writes 307,200 pixels in one run, which relies on the target's rows lying 1,280 bytes
        // apart with no gap between them.
        std::ranges::copy(MakePicture(), reinterpret_cast<std::uint16_t*>(to.GetBits()));
        // Key and alpha are both set whatever the benchmark, so that one Shell serves each of the
        // blit flags.
        from.SetColourKey(k_Key);
        from.SetAlphaSurface(&alpha);
    }
};

// The flags come from the registration and are the only difference between the shell's copy, key,
// half blend and alpha runs.
void BltShell(benchmark::State& state, u32 flags)
{
    Shell shell;
    for (auto _ : state) {
        // Any result but 0 marks the run as failed, so that a refused blit does not pass for a
        // fast one.
        if (shell.blitter.Blt(&shell.to, 0, 0, &shell.from, &k_All, flags) != 0)
            state.SkipWithError("the blit failed");
        // Makes the compiler treat the written pixels as read, so it cannot drop the work.
        benchmark::ClobberMemory();
    }
}

void FillShell(benchmark::State& state)
{
    Shell shell;
    for (auto _ : state) {
        shell.blitter.Fill(&shell.to, &k_All, 0x123456, 0);
        benchmark::ClobberMemory();
    }
}

void TileShell(benchmark::State& state)
{
    Shell shell;
    // From 0, 0 the screen takes 10 tiles across and 7.5 down, so the last row of tiles is cut in
    // half.
    const RECT tile { 0, 0, 64, 64 };
    for (auto _ : state) {
        shell.blitter.Tile(&shell.to, &k_All, &shell.from, &tile, 0, 0, blt::k_Copy);
        benchmark::ClobberMemory();
    }
}

// Half the picture over the whole screen.
constexpr RECT k_Quarter { 0, 0, k_Width / 2, k_Height / 2 };

void StretchShell(benchmark::State& state)
{
    Shell shell;
    for (auto _ : state) {
        // 320 by 240 goes to 640 by 480, so one source pixel covers four of the target.
        shell.blitter.Stretch(&shell.to, &k_All, &shell.from, &k_Quarter, blt::k_Copy);
        benchmark::ClobberMemory();
    }
}

// Calls set(source) once and blit(source, target) each time.
template <class Set, class Blit> void Sdl(benchmark::State& state, Set set, Blit blit)
{
    Picture fromPixels = MakeKeyedPicture(), toPixels = MakePicture();
    // The surfaces point into the vectors and don't copy them. Declared after them, they are freed
    // first.
    const auto from = Wrap(fromPixels), to = Wrap(toPixels);
    set(from.get());
    for (auto _ : state) {
        blit(from.get(), to.get());
        benchmark::ClobberMemory();
    }
}

void Blit(SDL_Surface* from, SDL_Surface* to)
{
    // Without rectangles SDL takes the whole surface to the corner 0, 0. The key, blend mode and
    // alpha set on the source decide how it draws.
    SDL_BlitSurface(from, nullptr, to, nullptr);
}

void ColourKeySdl(benchmark::State& state)
{
    Sdl(
        state, [](SDL_Surface* from) { SDL_SetColorKey(from, SDL_TRUE, k_Key); }, Blit);
}

void HalfBlendSdl(benchmark::State& state)
{
    Sdl(
        state,
        [](SDL_Surface* from) {
            // RGB565 has no alpha of its own, so SDL would copy plainly without this mode and
            // ignore the value below. 128 of 255 is about half.
            SDL_SetSurfaceBlendMode(from, SDL_BLENDMODE_BLEND);
            SDL_SetSurfaceAlphaMod(from, 128);
        },
        Blit);
}

void FillSdl(benchmark::State& state)
{
    // SDL_FillRect wants the colour in the target's own format, so this is a finished 16-bit
    // pixel.
    Sdl(
        state, [](SDL_Surface*) {}, [](SDL_Surface*, SDL_Surface* to) { SDL_FillRect(to, nullptr, 0x1234); });
}

void StretchSdl(benchmark::State& state)
{
    Sdl(
        state, [](SDL_Surface*) {},
        [](SDL_Surface* from, SDL_Surface* to) {
            const SDL_Rect quarter { 0, 0, k_Width / 2, k_Height / 2 };
            SDL_SoftStretch(from, &quarter, to, nullptr);
        });
}

// SDL has alpha only inside the pixels, so its source has 32 bits.
void PixelAlphaSdl(benchmark::State& state)
{
    const std::vector<u8> alpha = MakeAlpha();
    std::vector<u32> fromPixels(alpha.size());
    // Alpha goes to the top byte over one fixed colour: 0x23 gives 0x23123456. The value is
    // widened first, as shifting 128 or more by 24 would not fit a signed int.
    std::ranges::transform(alpha, fromPixels.begin(), [](u8 value) { return u32 { value } << 24 | 0x123456; });
    Picture toPixels = MakePicture();
    const auto to = Wrap(toPixels);
    // SDL blends surfaces that have an alpha channel by default, so no mode is set here.
    SDL_Surface* from = SDL_CreateRGBSurfaceWithFormatFrom(
        fromPixels.data(), k_Width, k_Height, 32, k_Width * 4, SDL_PIXELFORMAT_ARGB8888);
    for (auto _ : state) {
        Blit(from, to.get());
        benchmark::ClobberMemory();
    }
    SDL_FreeSurface(from);
}

void PixelAlphaPixman(benchmark::State& state)
{
    Picture fromPixels = MakePicture(), toPixels = fromPixels;
    std::vector<u8> alphaPixels = MakeAlpha();
    const auto image = [](pixman_format_code_t format, auto& pixels) {
        // pixman takes the row length in bytes and needs a multiple of 4: 1,280 for the colours,
        // 640 for the alpha.
        return pixman_image_create_bits(format, k_Width, k_Height, reinterpret_cast<u32*>(pixels.data()),
            k_Width * static_cast<int>(sizeof(pixels[0])));
    };
    pixman_image_t* from = image(PIXMAN_r5g6b5, fromPixels);
    pixman_image_t* to = image(PIXMAN_r5g6b5, toPixels);
    pixman_image_t* alpha = image(PIXMAN_a8, alphaPixels);
    for (auto _ : state) {
        // The source is opaque, so the mask alone decides how much of it covers the target.
        pixman_image_composite32(PIXMAN_OP_OVER, from, alpha, to, 0, 0, 0, 0, 0, 0, k_Width, k_Height);
        benchmark::ClobberMemory();
    }
    // Releases only the images; the pixels still belong to the vectors.
    for (pixman_image_t* one : { from, to, alpha })
        pixman_image_unref(one);
}

const auto k_Microseconds = benchmark::kMicrosecond;

// The flags are the last argument of the capture. The word before them is only a label, which Name
// replaces.
BENCHMARK_CAPTURE(BltShell, copy, blt::k_Copy)->Name("copy/shell")->Unit(k_Microseconds);
BENCHMARK_CAPTURE(BltShell, key, blt::k_ColourKey)->Name("colour_key/shell")->Unit(k_Microseconds);
BENCHMARK(ColourKeySdl)->Name("colour_key/sdl2")->Unit(k_Microseconds);
BENCHMARK_CAPTURE(BltShell, half, blt::k_HalfBlend)->Name("half_blend/shell")->Unit(k_Microseconds);
BENCHMARK(HalfBlendSdl)->Name("half_blend/sdl2")->Unit(k_Microseconds);
BENCHMARK_CAPTURE(BltShell, alpha, blt::k_Alpha)->Name("pixel_alpha/shell")->Unit(k_Microseconds);
BENCHMARK(PixelAlphaSdl)->Name("pixel_alpha/sdl2")->Unit(k_Microseconds);
BENCHMARK(PixelAlphaPixman)->Name("pixel_alpha/pixman")->Unit(k_Microseconds);
BENCHMARK(FillShell)->Name("fill/shell")->Unit(k_Microseconds);
BENCHMARK(FillSdl)->Name("fill/sdl2")->Unit(k_Microseconds);
BENCHMARK(StretchShell)->Name("stretch/shell")->Unit(k_Microseconds);
BENCHMARK(StretchSdl)->Name("stretch/sdl2")->Unit(k_Microseconds);
BENCHMARK(TileShell)->Name("tile/shell")->Unit(k_Microseconds);

} // namespace
