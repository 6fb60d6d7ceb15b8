// Hands out the variants of vehicles, each read from its file when it is first asked for, and saves the player's own.
//
// The editor works on the current variant: the one that was selected or made last. Asking for others does not change
// it.
#pragma once

#include "gamedata/gear_variant.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class GameFiles;
class GearInventory;
class PerkFlawInventory;

class VariantCatalogue
{
public:
    // All outlive the catalogue.
    VariantCatalogue(GearInventory& inventory, const PerkFlawInventory& perkFlaws, GameFiles& files);

    // Null when there is no such variant; error, which may be null, tells why (gear_result.h). A variant stays where it
    // is until it is deleted.
    GearVariant* FindVariant(std::string_view chassisName, std::string_view variantName, i32* error = nullptr);
    // An empty one that has no file yet. It is found under the names that it is given.
    GearVariant* AddVariant();

    // The same, and what they return becomes the current variant. A failure changes nothing.
    GearVariant* SelectVariant(std::string_view chassisName, std::string_view variantName, i32* error = nullptr);
    GearVariant* NewVariant() { return m_current = AddVariant(); }

    GearVariant* GetCurrentVariant() const { return m_current; }

    // All are as their files have them, whatever a saved game has put back.
    void ReadAgain();

    // Writes the current variant under these names; where none is given it keeps its own. The chassis' file and the
    // counter are the caller's to write (GearDatabase::SaveChassisEntries, GearInventory::SaveVariantCounter).
    i32 SaveVariantFile(
        std::optional<std::string_view> chassisName, std::optional<std::string_view> variantName, bool overwrite);

    // With its file and its record. -1 when it is not the player's to delete.
    i32 DeleteCurrentVariant();

private:
    GearVariant* FindOrLoad(std::string_view chassisName, std::string_view variantName, i32* error);
    GearVariant* FindCachedVariant(std::string_view chassisName, std::string_view variantName) const;
    void UpdateDoubles();
    void RemoveCurrentFromCache();

    GearInventory& m_inventory;
    const PerkFlawInventory& m_perkFlaws;
    GameFiles& m_files;
    std::vector<std::unique_ptr<GearVariant>> m_cache;
    GearVariant* m_current = nullptr;
};
