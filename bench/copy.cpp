/*
 * Times a plain copy of the whole picture, with memcpy and with SDL, to set beside the shell's
 * copying blit. Source and target start out equal, yet each pass writes the pixels again.
 */
#include "picture.h"

#include <benchmark/benchmark.h>

#include <cstring>

namespace {

void CopyMemcpy(benchmark::State& state)
{
    const Picture source = MakePicture();
    Picture target = source;
    for (auto _ : state) {
        // 307,200 pixels of 2 bytes: 614,400 bytes.
        std::memcpy(target.data(), source.data(), source.size() * sizeof(source[0]));
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CopyMemcpy)->Name("copy/memcpy")->Unit(benchmark::kMicrosecond);

void CopySdl(benchmark::State& state)
{
    Picture from = MakePicture();
    Picture to = from;
    const auto source = Wrap(from);
    const auto target = Wrap(to);
    for (auto _ : state) {
        SDL_BlitSurface(source.get(), nullptr, target.get(), nullptr);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CopySdl)->Name("copy/sdl2")->Unit(benchmark::kMicrosecond);

} // namespace
