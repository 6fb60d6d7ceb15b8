// Which region was built from which layout block. It hangs the controls of a window under the regions that their names
// point to, and owns the layout database.
#pragma once

#include "core/base/object.h"

class ozu_Dimension;
class ozu_Region;

class ozu_Ldl : public ozu_Base
{
public:
    ozu_Ldl(i32* result, const char* layoutFile); // null: an empty database
    ~ozu_Ldl() override;

    // Regions come and go while there is a registry or not: without one these answer k_Missing or null.
    static i32 Register(ozu_Region* region, const char* name); // the first region of a name is the one found by it
    static i32 Unregister(ozu_Region* region);                 // k_Failed when it never was
    static const char* GetName(const ozu_Region* region);
    static ozu_Region* GetRegion(const char* name);

    // Every region registered under "prefix. ..." becomes a child of the one that its name has before the last dot.
    static i32 AttachChildren(const char* prefix);

    // Stores an edited place in the region's layout block.
    static i32 SaveRegionGeometry(const char* block, const ozu_Dimension* dimension);
};
