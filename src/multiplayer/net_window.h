// The base of every page and dialog of the network. It owns the controls that it builds from its layout block, over a
// picture: "tile" names it, "stretch" fits it to the window.
#pragma once

#include "ui/control.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

class NetMessage;
class ozu_ListBox;

class NetWindow : public ozu_Window
{
public:
    static constexpr u32 k_PageLayer = 2, k_DialogLayer = 3;

    NetWindow(i32* result, const char* block, u32 layer = k_PageLayer);
    ~NetWindow() override;

    bool SetBackground(const char* name); // null: none. False: there is no such picture, and the old one stays
    void SetParent(ozu_Region* parent) override;
    void Draw(const PaintRequest& paint) override;

protected:
    using Act = std::function<void()>;

    // Builds the control "name" of this window's block, in the region that its name points to. After the first one that
    // cannot be had nothing more is built: a constructor tests *result before it uses what it has added.
    template <class T> T* Add(i32* result, const std::string& name, ozu_ControlCallback callback = nullptr)
    {
        if (*result != result::k_Ok)
            return nullptr;
        const std::string block = m_block + '.' + name;
        T* control = nullptr;
        if constexpr (std::is_constructible_v<T, i32*, i32, const char*, ozu_ControlCallback, ozu_Action*>)
            control = Make<T>(result, ozu_UniqueId(), block.c_str(), std::move(callback), nullptr);
        else
            control = Make<T>(result, ozu_UniqueId(), block.c_str());
        Adopt(*result, control, block);
        return control;
    }
    static ozu_ControlCallback On(i32 event, Act act); // that event alone
    static ozu_ControlCallback OnClick(Act act);
    // A double click chooses a row and goes on with it. The list must be filled already: that chooses one, too.
    static void OnRows(ozu_ListBox& list, Act choose, Act goOn);

    // A line for the player in all chat boxes. The words stand in the layout: "strings.system.kicked".
    static void Say(const char* block);
    static void SayError(const char* block); // why something cannot be done

    // For Tick: takes what the session layer has to tell, hands it to everybody who listens, then to react.
    static void ReceiveMessages(const std::function<void(const NetMessage& message)>& react);

private:
    i32 InitFromLdl();
    void Adopt(i32 result, ozu_Control* control, const std::string& block);

    const std::string m_block;
    std::vector<std::unique_ptr<ozu_Control>> m_controls;
    ozu_Image* m_background = nullptr; // one use of the image cache
    bool m_stretches = false;
};
