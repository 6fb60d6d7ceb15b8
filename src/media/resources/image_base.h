// The pictures of a control: one or more groups, each with a picture for every state.
#pragma once

#include "core/base/types.h"

#include <array>
#include <vector>

class ozu_Image;
class ozu_Surface;

enum class ImageState { Normal, Active, Focus, ActiveFocus, Disabled };
inline constexpr i32 k_ImageStates = 5;

enum class ImageBltType : u32 { Copy, Stretch, Tile };
enum class ImageBltFlag : u32 { Copy, ChromaKey, Blend, AlphaChannel };

class ozu_ImageBase
{
public:
    explicit ozu_ImageBase(const char* block);
    ozu_ImageBase(i32 groups, ImageBltType type, ImageBltFlag flag, ImageBltFlag alphaFlag);
    ozu_ImageBase(const ozu_ImageBase&) = delete;
    ozu_ImageBase& operator=(const ozu_ImageBase&) = delete;
    virtual ~ozu_ImageBase();

    i32 InitFromLdl(const char* block);
    i32 SetGroups(i32 groups, ImageBltType type, ImageBltFlag flag, ImageBltFlag alphaFlag);
    i32 GetGroupCount() const { return static_cast<i32>(m_groups.size()); }

    ozu_Image* GetImage(i32 group, ImageState state) const; // null: none, or out of range
    // Returns the previous picture, which may be gone already: compare it, never use it.
    const void* SetImage(const char* name, i32 group, ImageState state);

    // 0 when there is no picture; source is a part of the picture, or null for all of it.
    i32 DrawImage(ozu_Surface* surface, const RECT* rect, i32 group, ImageState state, const RECT* source);
    i32 DrawAlpha(ozu_Surface* alpha, const RECT* rect, i32 group, ImageState state, const RECT* source);

    ImageBltType SetBltType(ImageBltType type);
    ImageBltFlag SetBltFlag(ImageBltFlag flag);
    ImageBltFlag SetAlphaBltFlag(ImageBltFlag flag);
    ImageBltType GetBltType() const { return m_bltType; }
    ImageBltFlag GetBltFlag() const { return m_bltFlag; }

private:
    void ReleaseImages();

    std::vector<std::array<ozu_Image*, k_ImageStates>> m_groups; // each picture is one use of the image cache
    ImageBltType m_bltType = ImageBltType::Copy;
    ImageBltFlag m_bltFlag = ImageBltFlag::Copy;
    ImageBltFlag m_alphaBltFlag = ImageBltFlag::Copy;
};
