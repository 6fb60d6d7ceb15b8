/*
 * Keeps two lookups for the interface: the regions known by each dotted name, and the layout
 * parser that g_ldl points to. Register links a region and its name in both directions and
 * Unregister undoes both, so the two maps must change together. AttachChildren derives parents
 * from the names alone, so it sees only regions registered before it runs.
 */
#include "ui/registry.h"

#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "ui/ui.h"

#include <map>
#include <unordered_map>
#include <vector>

namespace {

using Names = std::map<std::string, std::vector<ozu_Region*>>; // those of one name in the order of their registration

struct Registry
{
    Names names;
    // Iterators of a std::map stay valid while other entries come and go, so they can be kept
    // here.
    std::unordered_map<const ozu_Region*, std::vector<Names::iterator>> regions;
    u32 users = 0;
};

std::unique_ptr<Registry> g_pRegistry; // lives as long as any ozu_Ldl
std::unique_ptr<ldl_Parser> g_pDatabase;

// Every change of the owner passes here, so that g_ldl follows it.
void SetDatabase(std::unique_ptr<ldl_Parser> database)
{
    g_pDatabase = std::move(database);
    g_ldl = g_pDatabase.get();
}

const RunReset k_Reset { [] {
    g_pRegistry.reset();
    SetDatabase(nullptr);
} };

} // namespace

ozu_Ldl::ozu_Ldl(i32* result, const char* layoutFile)
{
    if (g_pRegistry == nullptr)
        g_pRegistry = std::make_unique<Registry>();
    ++g_pRegistry->users;
    // The old parser goes before the new one is built; otherwise both would exist for a while.
    SetDatabase(nullptr);
    SetDatabase(std::make_unique<ldl_Parser>(layoutFile, "", layoutFile != nullptr));
    *result = result::k_Ok;
}

ozu_Ldl::~ozu_Ldl()
{
    SetDatabase(nullptr);
    if (g_pRegistry != nullptr && --g_pRegistry->users == 0)
        g_pRegistry.reset();
}

i32 ozu_Ldl::Register(ozu_Region* region, const char* name)
{
    if (g_pRegistry == nullptr || region == nullptr || name == nullptr)
        return result::k_Missing;
    // A region that has a name gets a further one only while nobody holds that one.
    if (GetName(region) != nullptr && GetRegion(name) != nullptr)
        return result::k_Ok;

    const auto entry = g_pRegistry->names.try_emplace(name).first;
    entry->second.push_back(region);
    g_pRegistry->regions[region].push_back(entry);
    return result::k_Ok;
}

i32 ozu_Ldl::Unregister(ozu_Region* region)
{
    if (g_pRegistry == nullptr)
        return result::k_Missing;
    const auto found = g_pRegistry->regions.find(region);
    if (found == g_pRegistry->regions.end())
        return result::k_Failed;

    for (const Names::iterator entry : found->second) {
        std::erase(entry->second, region);
        // An empty list must not stay, since GetRegion takes its front unchecked. Register never
        // lists a region twice under one name, so no later iterator in this loop is the erased
        // one.
        if (entry->second.empty())
            g_pRegistry->names.erase(entry);
    }
    g_pRegistry->regions.erase(found);
    return result::k_Ok;
}

// The region's first name; the text is the map's own key and goes with the last region of that
// name.
const char* ozu_Ldl::GetName(const ozu_Region* region)
{
    if (g_pRegistry == nullptr)
        return nullptr;
    const auto found = g_pRegistry->regions.find(region);
    return found != g_pRegistry->regions.end() ? found->second.front()->first.c_str() : nullptr;
}

ozu_Region* ozu_Ldl::GetRegion(const char* name)
{
    if (g_pRegistry == nullptr || name == nullptr)
        return nullptr;
    const auto found = g_pRegistry->names.find(name);
    return found != g_pRegistry->names.end() ? found->second.front() : nullptr;
}

i32 ozu_Ldl::AttachChildren(const char* prefix)
{
    if (g_pRegistry == nullptr || prefix == nullptr)
        return result::k_Missing;

    const Names& names = g_pRegistry->names;
    auto entry = names.lower_bound(prefix);
    if (entry != names.end())
        ++entry; // the window itself
    for (; entry != names.end() && StartsWithNoCase(entry->first, prefix); ++entry) {
        const std::size_t dot = entry->first.rfind('.');
        if (dot == std::string::npos)
            break;
        // "Main.Panel.Ok" goes into "Main.Panel". Of regions that share a name, only the first
        // registered takes part.
        if (ozu_Region* parent = GetRegion(entry->first.substr(0, dot).c_str()))
            parent->AddChild(entry->second.front());
    }
    return result::k_Ok;
}

i32 ozu_Ldl::SaveRegionGeometry(const char* block, const ozu_Dimension* dimension)
{
    ldl_DataBlock* data = FindBlock(block);
    if (data == nullptr)
        return 0;

    // The unit picks the key: an x of 50 is stored under xpix if it is in pixels, otherwise under
    // xpct.
    const struct
    {
        const char* name;
        i32 value;
    } k_Values[] = {
        { dimension->IsXPix() ? "xpix" : "xpct", dimension->GetXValue() },
        { dimension->IsYPix() ? "ypix" : "ypct", dimension->GetYValue() },
        { dimension->IsWidthPix() ? "widthpix" : "widthpct", dimension->GetWidthValue() },
        { dimension->IsHeightPix() ? "heightpix" : "heightpct", dimension->GetHeightValue() },
    };
    bool done = false;
    for (const auto& v : k_Values)
        done = data->HasAttribute(v.name) ? data->SetInt(v.name, v.value) : data->DefineInt(v.name, v.value);
    return done;
}
