#pragma once

#include <filesystem>
#include <string>

class GameFolder;
class Recipe;

inline constexpr int k_KindsWithHands = 3; // the first ones: gear, smallgear, largegear

struct WeaponTexts
{
    std::string table;     // WPNTABLE
    std::string inventory; // WPINVTRY
};

// From weapons.txt.
WeaponTexts MakeWeaponTexts(const std::filesystem::path& file, const GameFolder& game);

// A bit for each place: 1 to 8, then G.
unsigned ReadPlaces(const Recipe& recipe, const std::string& places);
