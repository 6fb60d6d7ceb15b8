#pragma once

#include <filesystem>
#include <string>

struct WeaponTexts
{
    std::string table;     // WPNTABLE
    std::string inventory; // WPINVTRY
};

// From weapons.txt.
WeaponTexts MakeWeaponTexts(const std::filesystem::path& file);

// A bit for each place: 1 to 8, then G.
unsigned ReadPlaces(const class Recipe& recipe, const std::string& places);
