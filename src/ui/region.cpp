/*
 * The common base of everything in the UI tree: place, visibility, mouse state, children and
 * drawing. Parents and children hold plain pointers to each other and own nothing, so adding,
 * removing and destroying must keep both sides in step. A region that moves, shrinks, hides or
 * leaves calls Uncover, which marks the parent for redrawing and passes on the area that had been
 * drawn. DrawTree later hands dirty bits down from parent to child and clears them.
 */
#include "ui/region.h"

#include "core/base/rect.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "media/pixels/surface.h"
#include "ui/registry.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

ozu_Region* g_pMouseCapture = nullptr;
static const RunReset k_Reset { [] { g_pMouseCapture = nullptr; } };

// A blind region gets the capture only by force; null always releases it. The press is marked as
// taken for any region given, even when a blind one was refused.
ozu_Region* SetMouseCapture(ozu_Region* region, bool force)
{
    ozu_Region* previous = g_pMouseCapture;
    if (force || region == nullptr || !region->IsBlind())
        g_pMouseCapture = region;
    if (region != nullptr && g_pUI != nullptr)
        g_pUI->MarkPressTaken();
    return previous;
}

ozu_Region::ozu_Region(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height)
    : m_id(id)
    , m_x(x)
    , m_y(y)
    , m_width(width)
    , m_height(height)
    , m_previousX(x)
    , m_previousY(y)
{
    *result = result::k_Ok;
}

ozu_Region::ozu_Region(i32* result, i32 id, const char* block)
    : m_id(id)
{
    *result = InitFromLdl(block);
}

// Registry and UI let go of the region first. The children are not deleted but left without a
// parent, so that their own destructors do not reach back here. Unlinking comes last: m_children
// still lists them then, and Uncover can count in what they have drawn.
ozu_Region::~ozu_Region()
{
    if (g_pUI != nullptr) {
        g_pUI->GetRegistry()->Unregister(this);
        g_pUI->ForgetRegion(this);
    }
    ozu_Region::ResetMouseState();

    for (ozu_Region* child : m_children)
        LetGo(child);
    if (IsLive(m_parent))
        m_parent->Unlink(this);
}

namespace {

// The region that the values of a block refer to: the one it names, or else the one that its own name has before the
// last dot.
ozu_Region* FindLayoutParent(const ldl_DataBlock& block)
{
    // Without a usable "parent" entry, a block "main.ok" refers to the region named "main", and a
    // name without a dot to the UI root.
    const ozu_Ldl& registry = *g_pUI->GetRegistry();
    const char* wanted = block.GetString("parent");
    ozu_Region* parent = wanted != nullptr ? registry.GetRegion(wanted) : nullptr;
    if (parent != nullptr)
        return parent;

    const std::string& name = block.GetFullName();
    const std::size_t dot = name.rfind('.');
    return dot != name.npos ? registry.GetRegion(name.substr(0, dot).c_str()) : g_pUI;
}

void ReadAnchors(const ldl_DataBlock& block, ozu_Dimension* geometry)
{
    // Any other word, or none, leaves the anchor as it was, which is left or top for a fresh
    // geometry.
    if (block.IsWord("xanchor", "right"))
        geometry->SetXAnchorRight();
    else if (block.IsWord("xanchor", "center"))
        geometry->SetXAnchorCenter();
    if (block.IsWord("yanchor", "bottom"))
        geometry->SetYAnchorBottom();
    else if (block.IsWord("yanchor", "center"))
        geometry->SetYAnchorCenter();
}

void ReadValues(const ldl_DataBlock& block, ozu_Dimension* geometry)
{
    // The per cent key wins when it holds an integer: with widthpct 50 and widthpix 200, the width
    // is 50 per cent. Otherwise the pixel key is read.
    const auto read = [&](const char* percentKey, const char* pixelKey, void (ozu_Dimension::*setPixels)(bool)) {
        const bool percent = block.GetAttributeType(percentKey) == ldl_Type::Int;
        (geometry->*setPixels)(!percent);
        return block.GetInt(percent ? percentKey : pixelKey);
    };
    const i32 x = read("xpct", "xpix", &ozu_Dimension::SetXPix);
    const i32 y = read("ypct", "ypix", &ozu_Dimension::SetYPix);
    const i32 width = read("widthpct", "widthpix", &ozu_Dimension::SetWidthPix);
    const i32 height = read("heightpct", "heightpix", &ozu_Dimension::SetHeightPix);
    geometry->SetValues(x, y, width, height);
}

} // namespace

i32 ozu_Region::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr || g_pUI == nullptr)
        return result::k_Failed;

    // The parent must be set before ApplyGeometry, as per cent values are taken from its size.
    // Registering comes last, so a missing block leaves no name behind.
    m_geometry.SetParent(FindLayoutParent(*block));
    ReadAnchors(*block, &m_geometry);
    ReadValues(*block, &m_geometry);
    ApplyGeometry();

    m_windowBlend = block->GetBool("windowblend");
    // Without a boolean here the region keeps its state; "false" must not be assumed for a missing
    // entry.
    if (block->GetAttributeType("enabled") == ldl_Type::Bool)
        Enable(block->GetBool("enabled"), true);
    return g_pUI->GetRegistry()->Register(this, name) == result::k_Ok ? result::k_Ok : result::k_Failed;
}

// ---- place ----------------------------------------------------------------------------------------------------

void ozu_Region::ApplyGeometry()
{
    m_geometry.Compute(&m_x, &m_y, &m_width, &m_height);
    // A computed size may be negative; the rest of the class counts on 0 or more.
    m_width = std::max(m_width, 0);
    m_height = std::max(m_height, 0);
}

void ozu_Region::Move(i32 x, i32 y)
{
    // Moving to the same place costs no redraw. Uncover goes by the area drawn last, not by the
    // position.
    if (x != m_x || y != m_y)
        Uncover();
    m_x = x;
    m_y = y;
}

void ozu_Region::Offset(i32 dx, i32 dy)
{
    if (dx != 0 || dy != 0)
        Uncover();
    m_x += dx;
    m_y += dy;
}

void ozu_Region::Resize(i32 width, i32 height)
{
    // Only what shrinks uncovers something.
    if (width < m_width || height < m_height)
        Uncover();
    m_width = std::max(width, 0);
    m_height = std::max(height, 0);
}

void ozu_Region::Relayout()
{
    // The walk ends at a region whose geometry has no parent, and its children are not visited
    // either. Elsewhere the region is placed before its children, which may be measured in per
    // cent of it.
    if (m_geometry.GetParent() == nullptr)
        return;
    ApplyGeometry();
    for (ozu_Region* child : m_children)
        child->Relayout();
}

bool ozu_Region::HitTest(i32 x, i32 y) const
{
    // The right and bottom edges are outside: x 10 with width 5 covers 10 to 14, and a width of 0
    // covers nothing.
    return x >= m_x && x < m_x + m_width && y >= m_y && y < m_y + m_height;
}

bool ozu_Region::HitTestPoint(const POINT* point) const
{
    return point != nullptr && HitTest(point->x, point->y);
}

// ---- state ----------------------------------------------------------------------------------------------------

bool ozu_Region::SetBlind(bool blind)
{
    return std::exchange(m_blind, blind);
}

bool ozu_Region::SetFrozen(bool frozen)
{
    return std::exchange(m_frozen, frozen);
}

u32 ozu_Region::SetDirty(u32 bits)
{
    // Bits outside the mask are dropped, not kept for later. The others add up until DrawTree
    // clears them. The answer is the old value.
    return std::exchange(m_dirty, m_dirty | (bits & m_dirtyMask));
}

u32 ozu_Region::SetDirtyMask(u32 mask)
{
    return std::exchange(m_dirtyMask, mask);
}

void ozu_Region::Enable(bool on, bool recursive)
{
    // The two flags have opposite senses, so equal means a change: an enabled region (m_disabled
    // false) with on false. The children are told even if this region itself does not change.
    const bool changes = m_disabled == on;
    m_disabled = !on;
    if (recursive) {
        for (ozu_Region* child : m_children)
            child->Enable(on, true);
    }
    if (changes) {
        SetDirty(dirty::k_Redraw);
        ResetMouseStateTree();
    }
}

void ozu_Region::Show()
{
    if (!m_hidden)
        return;
    SetDirty(dirty::k_Redraw);
    m_hidden = false;
    // A button that is held now counts as already down, so showing a region under the pointer does
    // not give it a press.
    IgnorePress();
    ResetMouseState();
}

void ozu_Region::Hide()
{
    if (m_hidden)
        return;
    // Set before Uncover, which then also empties m_drawn, as a hidden region has nothing left on
    // the surface.
    m_hidden = true;
    Uncover();
    ResetMouseState();
}

void ozu_Region::ShowTree()
{
    Show();
    ShowChildrenTrees();
}

void ozu_Region::HideTree()
{
    // Children go first, so that their drawn areas have reached this region's m_drawn when it
    // uncovers its own.
    HideChildrenTrees();
    Hide();
}

void ozu_Region::ShowChildrenTrees()
{
    for (ozu_Region* child : m_children)
        child->ShowTree();
}

void ozu_Region::HideChildrenTrees()
{
    for (ozu_Region* child : m_children)
        child->HideTree();
}

void ozu_Region::IgnorePress()
{
    if (g_pUI == nullptr)
        return;
    m_previousEvent.leftButton = g_pUI->GetLastMouseEvent().leftButton;
    m_previousEvent.rightButton = g_pUI->GetLastMouseEvent().rightButton;
}

void ozu_Region::ResetMouseState()
{
    // Nobody behind it may take the event that it had claimed.
    if (g_pMouseCapture == this)
        g_pMouseCapture = g_pUI;
}

void ozu_Region::ResetMouseStateTree()
{
    ResetMouseState();
    for (ozu_Region* child : m_children)
        child->ResetMouseStateTree();
    SetDirty(dirty::k_Redraw);
}

// ---- the tree -------------------------------------------------------------------------------------------------

ozu_Region* ozu_Region::FindChild(i32 id) const
{
    for (ozu_Region* child : m_children) {
        if (child->m_id == id)
            return child;
    }
    return nullptr;
}

ozu_Region* ozu_Region::GetChildAt(i32 index) const
{
    if (index < 0)
        return nullptr;
    for (ozu_Region* child : m_children) {
        if (index-- == 0)
            return child;
    }
    return nullptr;
}

bool ozu_Region::ContainsRegion(const ozu_Region* region) const
{
    // Goes by id at all depths, not by pointer, so another region with the same id counts as well.
    // The region must not be null.
    if (FindChild(region->m_id) != nullptr)
        return true;
    for (const ozu_Region* child : m_children) {
        if (child->ContainsRegion(region))
            return true;
    }
    return false;
}

void ozu_Region::SetParent(ozu_Region* parent)
{
    m_parent = parent;
}

bool ozu_Region::HasHiddenAncestor() const
{
    // Starts with the region itself, so a hidden region answers true.
    const ozu_Region* region = this;
    while (region != nullptr && !region->m_hidden)
        region = region->m_parent;
    return region != nullptr;
}

// Ids tell siblings apart: a second child of the same id belongs here without a place of its own. Run-time ids count
// down, so that one below all others needs no search. Lists have thousands of rows.
bool ozu_Region::IsNewId(i32 id)
{
    // With a lowest id of -5, -6 is taken at once and becomes the lowest, while -3 is searched
    // for. Removing a child does not raise the mark, which at worst costs a search.
    if (id >= m_lowestChildId)
        return FindChild(id) == nullptr;
    m_lowestChildId = id;
    return true;
}

i32 ozu_Region::AddChild(ozu_Region* child)
{
    if (child == nullptr)
        return result::k_Missing;

    if (IsNewId(child->m_id)) {
        m_children.AddTail(child);
        m_childrenChanged = true;
    }
    Adopt(child, HasHiddenAncestor());
    return result::k_Ok;
}

i32 ozu_Region::InsertChild(ozu_Region* child, i32 index)
{
    const i32 count = static_cast<i32>(m_children.GetCount());
    // An index equal to the count appends; beyond it is refused. The walk below can therefore not
    // run off the list.
    if (child == nullptr || index < 0 || index > count)
        return result::k_Missing;
    if (index == count)
        return AddChild(child);

    if (IsNewId(child->m_id)) {
        auto position = m_children.GetHeadPosition();
        while (index-- > 0)
            m_children.GetNext(position);
        m_children.InsertBefore(position, child);
        m_childrenChanged = true;
    }
    Adopt(child, m_hidden);
    return result::k_Ok;
}

void ozu_Region::Adopt(ozu_Region* child, bool hide)
{
    // The old parent must be left before SetParent, because Unlink uncovers the child through its
    // m_parent.
    if (child->m_parent != this && IsLive(child->m_parent))
        child->m_parent->Unlink(child);
    child->SetParent(this);
    if (hide)
        child->HideTree();
    else
        SetDirty(dirty::k_Redraw);
}

void ozu_Region::RemoveChild(i32 id)
{
    SetDirty(dirty::k_Redraw);
    ozu_Region* child = FindChild(id);
    if (child == nullptr)
        return;

    // In this order, since LetGo clears the parent that Uncover needs.
    Unlink(child);
    LetGo(child);
}

// A child without a parent gets no more keys, and its press is over.
void ozu_Region::LetGo(ozu_Region* child)
{
    child->SetParent(nullptr);
    child->ResetMouseStateTree();
}

void ozu_Region::Unlink(ozu_Region* child)
{
    // A child that is not listed, such as one with a duplicate id, changes nothing here.
    if (const auto position = m_children.Find(child)) {
        child->Uncover();
        m_children.RemoveAt(position);
        m_childrenChanged = true;
    }
}

bool ozu_Region::IsChildrenChanged() const
{
    if (m_childrenChanged)
        return true;
    // Asks upwards to the root. A tree that does not end at g_pUI counts as changed.
    return m_parent != nullptr ? m_parent->IsChildrenChanged() : this != g_pUI;
}

void ozu_Region::ClearChildrenChanged()
{
    for (ozu_Region* region = this; region != nullptr; region = region->m_parent)
        region->m_childrenChanged = false;
}

// ---- drawing --------------------------------------------------------------------------------------------------

void ozu_Region::DrawTree(const PaintRequest& paint)
{
    // On the window's own surface the area is measured anew with each drawing.
    if (paint.isWindow)
        m_drawn = {};
    DrawNoted(paint, &ozu_Region::Draw);
    DrawChildren(paint);
    DrawNoted(paint, &ozu_Region::DrawOver);
    // Cleared last, because DrawChildren hands these bits down. A hidden region gets here too: its
    // own drawing is skipped, but its children are still visited and go by their own flags.
    m_dirty = 0;
}

void ozu_Region::DrawNoted(const PaintRequest& paint, void (ozu_Region::*draw)(const PaintRequest&))
{
    if (m_hidden)
        return;
    // Discards what was noted before, so that the second call returns what this drawing alone has
    // written.
    if (paint.isWindow)
        paint.surface->TakeWritten();
    (this->*draw)(paint);
    if (paint.isWindow) {
        const RECT written = paint.surface->TakeWritten();
        ozu_Rect::Union(&m_drawn, &m_drawn, &written);
    }
}

RECT ozu_Region::GetDrawnArea() const
{
    RECT area = m_drawn;
    for (const ozu_Region* child : m_children) {
        const RECT drawn = child->GetDrawnArea();
        ozu_Rect::Union(&area, &area, &drawn);
    }
    return area;
}

void ozu_Region::Uncover()
{
    if (m_parent == nullptr)
        return;
    m_parent->SetDirty(dirty::k_Redraw);
    const RECT left = GetDrawnArea();
    // The parent takes over the area, so its GetDrawnArea still includes the place after the child
    // has gone or moved.
    ozu_Rect::Union(&m_parent->m_drawn, &m_parent->m_drawn, &left);
    if (m_hidden)
        m_drawn = {};
    if (m_parent->m_hidden)
        m_parent->Uncover(); // it will not draw there itself
}

// From the back to the front. What the parent had to draw again, its children must, too.
void ozu_Region::DrawChildren(const PaintRequest& paint)
{
    m_drawingChildren = true;
    // The head of the list is drawn last and so lies on top.
    for (auto position = m_children.GetTailPosition(); position != nullptr;) {
        ozu_Region* child = m_children.GetPrev(position);
        child->SetDirty(m_dirty);
        child->DrawTree(paint);
    }
    m_drawingChildren = false;
}

void ozu_Region::Tick() { }
