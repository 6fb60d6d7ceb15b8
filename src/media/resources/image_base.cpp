/*
 * Holds the pictures of a control in groups, one slot for each state, and draws them. InitFromLdl
 * reads a layout block, sizes the groups with SetGroups and fills the slots with SetImage. Each
 * filled slot is one use of the shared image cache, given back when the slot is set anew or the
 * groups are dropped. DrawImage and DrawAlpha look up a slot and leave the choice of the blitter
 * call to Draw.
 */
#include "media/resources/image_base.h"

#include "core/base/text.h"
#include "core/layout/layout.h"
#include "media/devices.h"
#include "media/pixels/blitter.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"

#include <algorithm>
#include <utility>

static constexpr i32 k_MostGroups = 1000;
static constexpr u8 k_Opaque = 255;

// Followed by the number of the group.
static constexpr const char* g_ImageStateNames[k_ImageStates]
    = { "image", "activeimage", "focusimage", "activefocusimage", "disabledimage" };

static std::string ImageKey(i32 group, i32 state)
{
    // State 2 of group 1 gives "focusimage1". The names stand in the order of ImageState, which is
    // used as the index.
    return g_ImageStateNames[state] + std::to_string(group);
}

static ImageBltType ParseBltType(const char* text)
{
    const std::string_view word = text != nullptr ? text : "";
    if (EqualsNoCase(word, "stretch"))
        return ImageBltType::Stretch;
    // A missing or unknown word means a plain copy.
    return EqualsNoCase(word, "tile") ? ImageBltType::Tile : ImageBltType::Copy;
}

static ImageBltFlag ParseBltFlag(const char* text)
{
    const std::string_view word = text != nullptr ? text : "";
    if (EqualsNoCase(word, "chromakey"))
        return ImageBltFlag::ChromaKey;
    if (EqualsNoCase(word, "blend"))
        return ImageBltFlag::Blend;
    return EqualsNoCase(word, "alphachannel") ? ImageBltFlag::AlphaChannel : ImageBltFlag::Copy;
}

// The groups from 0 on that have a picture in any state; the first one without ends them.
static i32 CountGroups(const ldl_DataBlock& block)
{
    // A count in the block wins over the search; 0 is the same as none.
    if (const i32 count = block.GetInt("numimagegroups"))
        return count;

    // With image0, focusimage1 and image3 the result is 2, and image3 is not loaded.
    for (i32 group = 0; group < k_MostGroups; ++group) {
        bool any = false;
        for (i32 state = 0; state < k_ImageStates; ++state)
            any |= block.HasAttribute(ImageKey(group, state).c_str());
        if (!any)
            return group;
    }
    return k_MostGroups;
}

ozu_ImageBase::ozu_ImageBase(const char* block)
{
    InitFromLdl(block); // without its pictures a control goes on
}

ozu_ImageBase::ozu_ImageBase(i32 groups, ImageBltType type, ImageBltFlag flag, ImageBltFlag alphaFlag)
{
    SetGroups(groups, type, flag, alphaFlag);
}

ozu_ImageBase::~ozu_ImageBase()
{
    ReleaseImages();
}

void ozu_ImageBase::ReleaseImages()
{
    // The cache must outlive this object, as the destructor comes through here.
    for (const auto& group : m_groups) {
        for (ozu_Image* image : group) {
            if (image != nullptr)
                g_Devices.images->Release(image);
        }
    }
    m_groups.clear();
}

i32 ozu_ImageBase::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;

    const i32 count = CountGroups(*block);
    const i32 result = SetGroups(count, ParseBltType(block->GetString("imageblttype")),
        ParseBltFlag(block->GetString("imagebltflag")), ParseBltFlag(block->GetString("alphabltflag")));
    // Without any picture the one empty group from SetGroups remains, and drawing it does nothing.
    if (result != result::k_Ok || count == 0)
        return result;

    // Runs to the clamped number of groups, not to count. A picture that fails to load leaves its
    // slot empty, and the others are still tried.
    for (i32 group = 0; group < GetGroupCount(); ++group) {
        for (i32 state = 0; state < k_ImageStates; ++state)
            SetImage(block->GetString(ImageKey(group, state).c_str()), group, static_cast<ImageState>(state));
    }
    return result::k_Ok;
}

i32 ozu_ImageBase::SetGroups(i32 groups, ImageBltType type, ImageBltFlag flag, ImageBltFlag alphaFlag)
{
    // New groups start empty: the pictures that were there are released, even if the number stays
    // the same.
    ReleaseImages();
    m_bltType = type;
    m_bltFlag = flag;
    m_alphaBltFlag = alphaFlag;
    // There is at least one group: 0 or -1 becomes 1, and 2000 becomes 1000. As the vector was
    // cleared, every slot starts as null.
    m_groups.resize(std::clamp(groups, 1, k_MostGroups));
    return result::k_Ok;
}

ozu_Image* ozu_ImageBase::GetImage(i32 group, ImageState state) const
{
    const i32 index = static_cast<i32>(state);
    if (group < 0 || group >= GetGroupCount() || index < 0 || index >= k_ImageStates)
        return nullptr;
    return m_groups[group][index];
}

const void* ozu_ImageBase::SetImage(const char* name, i32 group, ImageState state)
{
    const i32 index = static_cast<i32>(state);
    if (group < 0 || group >= GetGroupCount() || index < 0 || index >= k_ImageStates)
        return nullptr;

    // The new picture first: it may be the one that is there, and stays loaded then.
    ozu_ImageCache* cache = g_Devices.images;
    // Setting the same name again takes its uses from 1 to 2 and then back to 1. The other way
    // round it would drop to 0 and be read from disk again. A null name empties the slot.
    ozu_Image* image = name != nullptr ? cache->Load(name) : nullptr;
    // After a failed load the old picture stays in its slot.
    if (name != nullptr && image == nullptr)
        return nullptr;
    ozu_Image* previous = std::exchange(m_groups[group][index], image);
    if (previous != nullptr)
        cache->Release(previous);
    // Null can mean an empty slot as well as a call that changed nothing.
    return previous;
}

// Only the plain copy heeds source, and it takes just the top left corner of rect. Stretch and
// Tile use the whole picture and all of rect.
static i32 Draw(
    ozu_Surface* to, const RECT* rect, ozu_Surface* picture, const RECT* source, ImageBltType type, u32 flags)
{
    const RECT whole { 0, 0, static_cast<i32>(picture->GetWidth()), static_cast<i32>(picture->GetHeight()) };
    ozu_Blitter* blitter = g_Devices.blitter;
    switch (type) {
    case ImageBltType::Stretch: return blitter->Stretch(to, rect, picture, &whole, flags);
    case ImageBltType::Tile: return blitter->Tile(to, rect, picture, &whole, 0, 0, flags);
    default: return blitter->Blt(to, rect->left, rect->top, picture, source != nullptr ? source : &whole, flags);
    }
}

i32 ozu_ImageBase::DrawImage(ozu_Surface* surface, const RECT* rect, i32 group, ImageState state, const RECT* source)
{
    // Indexed by ImageBltFlag, so the order must match the enum: Blend is 2 and gives k_HalfBlend.
    static constexpr u32 k_Flags[] = { blt::k_Copy, blt::k_ColourKey, blt::k_HalfBlend, blt::k_Alpha };
    const ozu_Image* image = GetImage(group, state);
    if (image == nullptr)
        return result::k_Ok;
    return Draw(surface, rect, image->GetSurface(), source, m_bltType, k_Flags[static_cast<u32>(m_bltFlag)]);
}

i32 ozu_ImageBase::DrawAlpha(ozu_Surface* alpha, const RECT* rect, i32 group, ImageState state, const RECT* source)
{
    const ozu_Image* image = GetImage(group, state);
    if (image == nullptr)
        return result::k_Ok;
    // A picture without alpha covers its whole rectangle, so the area is filled with 255.
    if (image->GetAlphaSurface() == nullptr)
        return g_Devices.blitter->Fill(alpha, rect, k_Opaque, 0);
    // Only the colour key carries over to alpha; Blend and AlphaChannel become a copy here.
    const u32 flags = m_alphaBltFlag == ImageBltFlag::ChromaKey ? blt::k_ColourKey : blt::k_Copy;
    return Draw(alpha, rect, image->GetAlphaSurface(), source, m_bltType, flags);
}

ImageBltType ozu_ImageBase::SetBltType(ImageBltType type)
{
    // The old value goes back to the caller, who can restore it after a draw.
    return std::exchange(m_bltType, type);
}

ImageBltFlag ozu_ImageBase::SetBltFlag(ImageBltFlag flag)
{
    return std::exchange(m_bltFlag, flag);
}

ImageBltFlag ozu_ImageBase::SetAlphaBltFlag(ImageBltFlag flag)
{
    return std::exchange(m_alphaBltFlag, flag);
}
