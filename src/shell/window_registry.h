// The live windows and controls of the shell, by the numbers of layout_names.h. A window is put together when
// it is first shown, as its row in screens/window_catalogue.h says, and hidden when it leaves the screen; all of them
// go at the end of the run.
#pragma once

#include "shell/layout_names.h"

#include <array>
#include <memory>
#include <string>

class ozu_Control;
class ozu_Window;
class ShellApp;
class TextListItem;
struct ControlRow;
struct WindowRow;

class WindowRegistry
{
public:
    explicit WindowRegistry(ShellApp& app);
    ~WindowRegistry();

    // ---- windows; a number that nothing has does nothing
    void CreateWindowById(i32 window);
    void DestroyWindowById(i32 window);
    void DestroyAllWindows();
    void ShowWindowById(i32 window); // with all its controls
    void HideWindowById(i32 window);
    void RaiseWindowById(i32 window);
    bool IsWindowShown(i32 window) const;
    bool IsWindowHidden(i32 window) const { return !IsWindowShown(window); }

    // Null: not there yet.
    ozu_Window* GetWindow(i32 window) const;
    ozu_Control* GetControl(i32 control) const;
    template <class T> T* GetControl(i32 control) const { return static_cast<T*>(GetControl(control)); }

    // ---- rows of lists. item is a list_item_id. row gets the new item's region id; with asCell it names the row that
    // the item joins. 0, or -1 when there is no such list.
    i32 AddListItem(i32* row, i32 list, i32 item, const char* text, const char* image, bool asCell);
    void AddListItem(i32 list, i32 item, const std::string& text); // a row of its own
    void RemoveListItem(i32 list, const char* text);
    void ClearListItems(i32 list);
    i32 AddPopupItem(i32* row, i32 list, i32 item, const char* text, const char* image);
    void AddPopupItem(i32 list, i32 item, const std::string& text);
    void ClearPopupItems(i32 list);

private:
    bool IsReady() const; // there is a UI to put windows into
    ozu_Window* MakeWindow(const WindowRow& row);
    void AddControl(const ControlRow& row, ozu_Window& window);
    void RemoveControl(const ControlRow& row);
    void TellShown(const WindowRow& row);
    static void LogMissing(const char* block, i32 result);

    // window_registry_rows.cpp
    static TextListItem* MakeListItem(i32 item, const char* text, const char* image);
    static void DeleteRowsOf(ozu_Control* control); // if it is a list

    ShellApp& m_shell;
    std::array<std::unique_ptr<ozu_Window>, window_id::k_Count> m_ppWindows;
    std::array<std::unique_ptr<ozu_Control>, control_id::k_Count> m_ppControls;
};
