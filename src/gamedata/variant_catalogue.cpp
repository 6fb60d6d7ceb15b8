/*
 * Keeps the loaded variants in one cache, between the inventory's records and the variant files. A
 * lookup tries the cache, then goes by way of the chassis' record to the file; the cache owns the
 * result and callers get a plain pointer to it. Saving and deleting work on m_current, which is
 * null or points into that same cache. Both take the file lock before they touch a file name or
 * the chassis' entry, and afterwards bring the other cached copies of the vehicle into line.
 */
#include "gamedata/variant_catalogue.h"

#include "core/base/result.h"
#include "core/base/text.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_inventory.h"
#include "gamedata/gear_result.h"
#include "gamedata/variant_file.h"

#include <algorithm>

static constexpr const char* k_VarTag = "VAR";

VariantCatalogue::VariantCatalogue(GearInventory& inventory, const PerkFlawInventory& perkFlaws, GameFiles& files)
    : m_inventory(inventory)
    , m_perkFlaws(perkFlaws)
    , m_files(files)
{ }

// ---- handing out

GearVariant* VariantCatalogue::FindVariant(std::string_view chassisName, std::string_view variantName, i32* error)
{
    i32 result = gear_result::k_Ok;
    GearVariant* variant = FindOrLoad(chassisName, variantName, &result);
    // Runs for cached variants as well as for those just loaded, so one that was edited since its
    // last lookup is pruned again, in place.
    if (variant != nullptr)
        PrunePerkFlaws(*variant, m_perkFlaws);
    if (error != nullptr)
        *error = result;
    return variant;
}

GearVariant* VariantCatalogue::SelectVariant(std::string_view chassisName, std::string_view variantName, i32* error)
{
    GearVariant* variant = FindVariant(chassisName, variantName, error);
    if (variant != nullptr)
        m_current = variant;
    return variant;
}

GearVariant* VariantCatalogue::FindOrLoad(std::string_view chassisName, std::string_view variantName, i32* error)
{
    // Writes through error without a null test: FindVariant passes its own local, preset to k_Ok,
    // so the successful paths need not touch it.
    const auto fail = [error](i32 code) {
        *error = code;
        return nullptr;
    };
    if (chassisName.empty())
        return fail(gear_result::k_NoChassisName);
    if (variantName.empty())
        return fail(gear_result::k_NoVariantName);

    // Compares with letter case. A name in another case misses here and can be loaded as a second
    // copy, which UpdateDoubles and RemoveCurrentFromCache have to reckon with.
    if (GearVariant* cached = FindCachedVariant(chassisName, variantName))
        return cached;
    const ChassisEntry* chassis = m_inventory.FindChassis(chassisName);
    const VariantRecord* record = chassis != nullptr ? chassis->FindVariant(variantName) : nullptr;
    if (record == nullptr)
        return fail(gear_result::k_NotFound);
    if (!IsPlainFileName(record->fileName))
        return fail(gear_result::k_NotRead);

    const auto file = m_files.ReadSaved(record->fileName, k_VarTag);
    // Filled as a local first, so a damaged file leaves no half-read variant in the cache.
    GearVariant variant;
    if (!file || ReadVariant(&variant, *file) != 0)
        return fail(gear_result::k_NotRead);
    // The names asked for replace those in the file; the next lookup with the same spelling then
    // hits the cache.
    variant.chassisName = chassisName;
    variant.variantName = variantName;
    if (chassis->secondaryMovement == SecondaryMovement::None)
        variant.SetStat(Stat::Movement2, 0);
    return &(*AddVariant() = std::move(variant));
}

GearVariant* VariantCatalogue::AddVariant()
{
    // The vector holds pointers, so when it grows the variants themselves stay where they are and
    // pointers given out remain valid.
    return m_cache.emplace_back(std::make_unique<GearVariant>()).get();
}

GearVariant* VariantCatalogue::FindCachedVariant(std::string_view chassisName, std::string_view variantName) const
{
    const auto found = std::ranges::find_if(m_cache, [&](const auto& variant) {
        return variant->chassisName == chassisName && variant->variantName == variantName;
    });
    return found != m_cache.end() ? found->get() : nullptr;
}

void VariantCatalogue::ReadAgain()
{
    // Goes with the cache, into which it points. Other pointers that callers got earlier are dead
    // after this, too.
    m_current = nullptr;
    m_cache.clear();
}

// ---- saving

i32 VariantCatalogue::SaveVariantFile(
    std::optional<std::string_view> chassisName, std::optional<std::string_view> variantName, bool overwrite)
{
    if (m_current == nullptr)
        return gear_result::k_NoCurrentVariant;
    // The current variant takes its new names only when they are on disk.
    GearVariant saved = *m_current;
    saved.chassisName = chassisName.value_or(saved.chassisName);
    saved.variantName = variantName.value_or(saved.variantName);
    if (saved.chassisName.empty())
        return gear_result::k_NoChassisName;
    if (saved.variantName.empty())
        return gear_result::k_NoVariantName;

    const ChassisEntry* chassis = m_inventory.FindChassis(saved.chassisName);
    if (chassis == nullptr)
        return gear_result::k_NotWritten;
    const VariantRecord* record = chassis->FindVariant(saved.variantName);
    // Tested before overwrite: a fixed record is refused even when the caller agrees to overwrite.
    if (record != nullptr && record->fixed)
        return gear_result::k_Fixed;
    if (record != nullptr && !overwrite)
        return gear_result::k_Exists;

    const auto lock = plat::Current().GetFiles().Lock(); // until its file is there, nobody else may take its name
    // Saving over a variant keeps its file; only a new one takes a fresh name from the inventory.
    const std::string fileName = record != nullptr ? record->fileName : m_inventory.TakeFileName();
    if (!IsPlainFileName(fileName))
        return gear_result::k_NotFound;
    const auto image = WriteVariant(saved);
    if (!image || !m_files.Save(fileName, k_VarTag, *image))
        return gear_result::k_NotWritten;
    // Listed only once the file is written, so a failed write leaves no record without a file.
    if (record == nullptr)
        m_inventory.AddVariantRecord(saved.chassisName, { false, false, saved.variantName, fileName });

    m_current->chassisName = saved.chassisName;
    m_current->variantName = saved.variantName;
    UpdateDoubles();
    return gear_result::k_Ok;
}

// A variant may be in memory more than once: asked for in other letter case, or saved over. All are the same vehicle.
static bool AreSameVehicle(const GearVariant& a, const GearVariant& b)
{
    return EqualsNoCase(a.chassisName, b.chassisName) && EqualsNoCase(a.variantName, b.variantName);
}

// Needs a current variant. The copies get its contents but keep their own spelling, because
// FindCachedVariant tells them apart by it.
void VariantCatalogue::UpdateDoubles()
{
    for (const auto& variant : m_cache) {
        if (variant.get() == m_current || !AreSameVehicle(*variant, *m_current))
            continue;
        GearVariant updated = *m_current;
        updated.chassisName = variant->chassisName;
        updated.variantName = variant->variantName;
        *variant = std::move(updated);
    }
}

// ---- deleting

i32 VariantCatalogue::DeleteCurrentVariant()
{
    if (m_current == nullptr)
        return gear_result::k_NoCurrentVariant;
    const ChassisEntry* chassis = m_inventory.FindChassis(m_current->chassisName);
    const VariantRecord* found = chassis != nullptr ? chassis->FindVariant(m_current->variantName) : nullptr;
    if (found == nullptr || found->fixed)
        return result::k_Failed;
    // A copy, because found points into records that the next calls change. It also serves to put
    // the record back when the entry cannot be written.
    const VariantRecord record = *found;
    const auto lock = plat::Current().GetFiles().Lock();
    m_inventory.ReadInventoryEntry(*chassis); // another program may have scrapped it, too
    m_inventory.RemoveVariantRecord(chassis->name, record.name);
    // The file goes last: one that nothing lists does no harm, a listed variant without one cannot be had.
    if (m_inventory.WriteInventoryEntry(*chassis) != 0) {
        m_inventory.AddVariantRecord(chassis->name, record);
        return result::k_Failed;
    }
    m_inventory.SaveVariantCounter();
    // From here on the variant is no longer listed. If its file stays behind, the caller hears
    // k_NotDeleted, but the cache drops the variant all the same.
    const bool deleted = IsPlainFileName(record.fileName) && m_files.Remove(record.fileName, k_VarTag);
    RemoveCurrentFromCache();
    return deleted ? gear_result::k_Ok : gear_result::k_NotDeleted;
}

void VariantCatalogue::RemoveCurrentFromCache()
{
    // Copied first: erasing destroys the variant that m_current points to while others are still
    // being compared with it.
    const GearVariant current = *m_current;
    std::erase_if(m_cache, [&](const auto& variant) { return AreSameVehicle(*variant, current); });
    m_current = nullptr;
}
