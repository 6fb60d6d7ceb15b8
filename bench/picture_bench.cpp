// How long a page waits for its background.
#include "core/base/run_reset.h"
#include "media/resources/file_formats.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "sample_game.h"
#include "ui/ui.h"

#include <benchmark/benchmark.h>

namespace {

// A full screen from the archive, which is opened for it each time.
void LoadPicture(benchmark::State& state)
{
    UseSampleGame();
    RunReset::RunAll();
    CreateShellHeap();
    {
        i32 result = result::k_Ok;
        const std::unique_ptr<ozu_UI> ui(Make<ozu_UI>(&result, plat::WindowId { 0 }, 640u, 480u, 16u, nullptr));
        const std::unique_ptr<ozu_FileFormats> formats(new ozu_FileFormats);
        ui->SetFileFormats(formats.get());
        for (auto _ : state) {
            ozu_Image* image = ui->GetImageCache()->Load("bgmenu.tga");
            if (image == nullptr || image->GetWidth() != 640)
                state.SkipWithError("there is no such picture");
            ui->GetImageCache()->Release(image);
        }
    }
    DestroyShellHeap();
    plat::Install(nullptr);
}
BENCHMARK(LoadPicture)->Name("picture/archive")->Unit(benchmark::kMicrosecond);

} // namespace
