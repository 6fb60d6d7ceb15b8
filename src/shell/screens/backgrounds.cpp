// The picture behind the windows. Each is loaded when it is first shown and kept to the end of the run.
#include "core/ui/ui.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "shell/shell_app.h"

void ShellApp::ShowBackgroundImage(i32 slot)
{
    if (GetApp() == nullptr || slot < 0 || slot >= k_Backgrounds)
        return;
    ozu_Image*& image = m_backgrounds[slot];
    if (image == nullptr)
        image = g_pUI->GetImageCache()->Load(GetAssetString(slot));
    g_pUI->SetBackgroundImage(image, 0, 0);
    g_pUI->InvalidateRect(0, 0, g_pUI->GetWidth(), g_pUI->GetHeight());
}

void ShellApp::ClearBackground()
{
    if (GetApp() != nullptr)
        g_pUI->SetBackgroundColor(0);
}

void ShellApp::ReleaseWindowImages()
{
    if (g_pUI == nullptr)
        return;
    g_pUI->SetBackgroundImage(nullptr, 0, 0);
    for (ozu_Image*& image : m_backgrounds) {
        if (image != nullptr)
            g_pUI->GetImageCache()->Release(image);
        image = nullptr;
    }
}
