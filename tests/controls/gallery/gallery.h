// A gallery of all controls. Each window comes from gallery.ldl alone: a block with a "kind" becomes an object of the
// class of that name (gallery.cpp), under the one that its block lies in.
#pragma once

#include "support/ui_test.h"

class ldl_DataBlock;

class GalleryTest : public UiTest
{
protected:
    explicit GalleryTest(plat::HeadlessMachine::Options options = {});

    void Open(const std::string& window);
    void Save(const std::string& name) const; // the screen, as gallery/NAME.png beside the test program

    // By the name of the layout block, without the window's.
    template <class T = ozu_Control> T& Find(const std::string& name) { return dynamic_cast<T&>(FindRegion(name)); }

    // Where a person would point at it.
    POINT PointAt(const std::string& name);
    void ClickOn(const std::string& name);

    // The window's last line says what the player did last: the control's text or "title", what its "reports" table has
    // for the event, and a ranger's value or the selected rows of a list.
    std::string GetStatus() { return Find("status").GetText(); }

private:
    struct Kind;
    struct Reporter : ozu_Action
    {
        void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;
        ozu_Control* status = nullptr;
    };

    void PaintPictures();
    template <class T> ozu_Control& MakeControl(const char* block);
    void Build(const ldl_DataBlock& block, ozu_Region& parent);
    ozu_Region& FindRegion(const std::string& name);

    std::string m_window;
    Reporter m_reporter;
};
