// What a whole new picture costs on a full screen that is no whole multiple of it: on the processor, and through SDL's
// renderer, which needs a display.
#include "picture.h"
#include "platform/sdl/scaler.h"

#include <benchmark/benchmark.h>

namespace {

void UseScreens(benchmark::internal::Benchmark* bench)
{
    // 1.6, 2.25 and exactly 2 times the picture. Both benchmarks run with the same three sizes.
    bench->Args({ 1024, 768 })->Args({ 1440, 1080 })->Args({ 1280, 960 })->Unit(benchmark::kMicrosecond);
}

// The picture as the platform keeps it.
std::vector<std::uint32_t> MakeWidePicture()
{
    std::vector<std::uint32_t> wide;
    // Spreads 16 bits of noise over 24: 0x1234 becomes 0x124634. The mask is needed since large
    // values run over: 0xffff gives 0x100feff, of which 0x00feff stays. This makes varied pixels
    // and is no conversion of colours.
    for (const std::uint16_t pixel : MakePicture())
        wide.push_back(pixel * 0x101u & 0xffffff);
    return wide;
}

void ScaleShell(benchmark::State& state)
{
    const auto width = static_cast<int>(state.range(0)), height = static_cast<int>(state.range(1));
    const auto picture = MakeWidePicture();
    std::vector<std::uint32_t> screen(static_cast<std::size_t>(width * height));
    // Made once, outside the loop, so only the drawing is timed.
    plat::Scaler scaler(k_Width, k_Height, width, height);
    for (auto _ : state) {
        // Row lengths are in bytes, four to a pixel: 2,560 for the picture.
        scaler.Draw({ 0, 0, width, height }, reinterpret_cast<const plat::u8*>(picture.data()), 4 * k_Width,
            reinterpret_cast<plat::u8*>(screen.data()), 4 * width);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(ScaleShell)->Name("scale/shell")->Apply(UseScreens);

// Whole multiples into a texture, and that smoothly down to the window.
void ScaleRenderer(benchmark::State& state)
{
    const auto width = static_cast<int>(state.range(0)), height = static_cast<int>(state.range(1));
    const auto picture = MakeWidePicture();
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("scale", 0, 0, width, height, 0);
    // Without a window there is no renderer either, and both cases end in the one error below.
    SDL_Renderer* renderer = window ? SDL_CreateRenderer(window, -1, SDL_RENDERER_TARGETTEXTURE) : nullptr;
    if (renderer) {
        // Rounded up, so that the second step never has to enlarge: 1024 gives 2, 1440 gives 3,
        // and 1280 gives exactly 2.
        const int factor = (width + k_Width - 1) / k_Width;
        SDL_Texture* small
            = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_STREAMING, k_Width, k_Height);
        SDL_Texture* large = SDL_CreateTexture(
            renderer, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_TARGET, factor * k_Width, factor * k_Height);
        // Smooths only the step from the large texture to the window.
        SDL_SetTextureScaleMode(large, SDL_ScaleModeLinear);
        std::uint32_t pixel;
        const SDL_Rect corner { 0, 0, 1, 1 };
        for (auto _ : state) {
            // Uploaded on each pass, as a new picture would be.
            SDL_UpdateTexture(small, nullptr, picture.data(), 4 * k_Width);
            SDL_SetRenderTarget(renderer, large);
            SDL_RenderCopy(renderer, small, nullptr, nullptr);
            // Back to the window, or the large texture would be drawn into itself.
            SDL_SetRenderTarget(renderer, nullptr);
            SDL_RenderCopy(renderer, large, nullptr, nullptr);
            SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGB888, &pixel, 4); // returns when it is drawn
        }
        SDL_RendererInfo info;
        SDL_GetRendererInfo(renderer, &info);
        // SDL chooses the renderer, so the result carries its name. It has to be asked before the
        // renderer is destroyed.
        state.SetLabel(info.name);
        // Frees both textures with it.
        SDL_DestroyRenderer(renderer);
    } else {
        state.SkipWithError("there is no renderer");
    }
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
BENCHMARK(ScaleRenderer)->Name("scale/sdl_renderer")->Apply(UseScreens);

} // namespace
