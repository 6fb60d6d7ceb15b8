/*
 * Keeps two lists of windows by id and passes them to the UI root as the screen comes and goes.
 * Adding to a hidden screen only records the window; Show hands the main ones to g_pUI, and Hide
 * takes them out but keeps their entries for the next Show. Without a UI root only the lists
 * change.
 */
#include "ui/screen.h"

#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>

static void AddToUI(ozu_Window* window)
{
    if (g_pUI != nullptr && g_pUI->FindChild(window->GetId()) == nullptr)
        g_pUI->AddWindow(window);
}

static void RemoveFromUI(i32 id)
{
    if (g_pUI != nullptr)
        g_pUI->RemoveWindow(id);
}

ozu_Screen::ozu_Screen(i32* result, u32 id)
    : m_id(id)
{
    *result = result::k_Ok;
}

ozu_Screen::~ozu_Screen()
{
    // The part of a subclass is gone by now, so only this Hide can run.
    ozu_Screen::Hide();
}

i32 ozu_Screen::AddWindow(ozu_Window* window, bool transient)
{
    if (window == nullptr)
        return result::k_Missing;
    // A known id keeps its first entry, and the answer is still k_Ok.
    if (FindWindow(window->GetId()) == nullptr)
        (transient ? m_transientWindows : m_mainWindows).push_back({ window->GetId(), window });
    if (m_shown)
        AddToUI(window);
    return result::k_Ok;
}

void ozu_Screen::RemoveWindow(i32 id)
{
    Remove(&m_mainWindows, id);
    Remove(&m_transientWindows, id);
    RemoveFromUI(id);
}

void ozu_Screen::Remove(Entries* entries, i32 id)
{
    std::erase_if(*entries, [id](const Entry& entry) { return entry.id == id; });
}

ozu_Window* ozu_Screen::FindWindow(i32 id) const
{
    for (const Entries* entries : { &m_mainWindows, &m_transientWindows }) {
        for (const Entry& entry : *entries) {
            if (entry.id == id)
                return entry.window;
        }
    }
    return nullptr;
}

// A window that comes or goes may add and remove others here.

void ozu_Screen::Show()
{
    // By index, as an added window may move the entries; size() is read anew, so one appended
    // meanwhile is reached too.
    for (std::size_t i = 0; i < m_mainWindows.size(); ++i)
        AddToUI(m_mainWindows[i].window);
    m_shown = true;
}

void ozu_Screen::Hide()
{
    for (std::size_t i = 0; i < m_mainWindows.size(); ++i)
        RemoveFromUI(m_mainWindows[i].id);
    while (!m_transientWindows.empty()) {
        const i32 id = m_transientWindows.back().id;
        // Off the list before the call, so that whatever runs in there finds no entry for it;
        // hence the copy of the id.
        m_transientWindows.pop_back();
        RemoveFromUI(id);
    }
    m_shown = false;
}
