/*
 * Turns weapons.txt into the weapon table and the weapon inventory in one pass. WeaponWriter works
 * by state: a "category" line opens a block, a "family" line sets class, places and picture,
 * "text" lines gather a description, and a weapon line writes its entry with what is set at that
 * moment. The order of lines therefore matters. Finish comes last and once, since it closes the
 * open block and puts the list of models in front.
 */
#include "packer/weapons.h"

#include "core/base/text.h"
#include "gamedata/keywords.h"
#include "packer/rules_text.h"

#include <algorithm>
#include <set>
#include <span>

// WeaponWriter takes the first k_KindsWithHands of these for weapons that need hands, so the order
// counts.
static constexpr const char* k_Kinds[]
    = { "gear", "smallgear", "largegear", "strider", "frame", "mount", "wheel", "hover", "vtol" };

unsigned ReadPlaces(const Recipe& recipe, const std::string& places)
{
    unsigned mask = 0;
    for (const char c : places) {
        // The index is the bit: "13G" gives bits 0, 2 and 8, which is 0x105. An empty text gives
        // 0.
        const std::size_t place = std::string_view("12345678G").find(c);
        if (place == std::string_view::npos)
            throw SampleError(recipe.GetPlace(), std::string("there is no place \"") + c + "\": 1 to 8 and G are");
        mask |= 1u << place;
    }
    return mask;
}

namespace {

class WeaponWriter
{
public:
    explicit WeaponWriter(const GameFolder& game)
        : m_game(game)
    { }

    // Whatever is no keyword counts as a weapon code, so a misspelt "family" ends in AddWeapon's
    // error.
    void Read(const Recipe& recipe)
    {
        const std::string& word = recipe.GetWord(0);
        if (word == "category")
            OpenCategory(recipe);
        else if (word == "family")
            OpenFamily(recipe);
        else if (word == "text")
            AppendText(recipe, &m_text);
        else
            AddWeapon(recipe);
    }

    WeaponTexts Finish(const Place& file)
    {
        for (const KeywordEntry& code : k_WeaponTokens) {
            // Lower tokens in this list do not count as weapons; AddWeapon refuses them too.
            if (code.token >= k_FirstWeaponToken && !m_codes.contains(std::string(code.name)))
                Warn(file, "has no weapon " + std::string(code.name));
        }
        CloseCategory();
        std::string models;
        for (const std::string& model : m_models)
            models += model + '\n';
        // The number of models stands before them and is known only now, which is why m_inventory
        // is kept apart until here.
        return { m_table, "1\n" + std::to_string(m_models.size()) + '\n' + models + m_inventory };
    }

private:
    void OpenCategory(const Recipe& recipe)
    {
        CloseCategory();
        m_category = recipe.GetWord(1);
        // Names must differ within a category only; m_codes is not cleared, as a code must be
        // unique in the whole file.
        m_names.clear();
        m_inventory += "\n* " + m_category + ' ' + Quote(recipe.GetPlace(), recipe.GetWord(2), 63) + " {\n";
    }

    void CloseCategory()
    {
        if (!m_category.empty())
            m_inventory += "}\n";
    }

    void OpenFamily(const Recipe& recipe)
    {
        // The shell passes over a word that it does not know, and takes the next one for it.
        static constexpr const char* k_SubClasses[]
            = { "sub_handtohand", "sub_projectile", "sub_energy", "sub_indirect", "sub_rockets", "sub_guidedmissiles" };
        m_class = recipe.GetWord(2) + ' ' + recipe.GetWord(3);
        // The family repeats the name of its category, which catches one that stands in the wrong
        // block.
        if (recipe.GetWord(1) != m_category)
            throw SampleError(recipe.GetPlace(), "stands in the category \"" + m_category + '"');
        if (LookupKeyword(k_GearFileKeywords, recipe.GetWord(2)) == nullptr)
            throw SampleError(recipe.GetPlace(), '"' + recipe.GetWord(2) + "\" is no class of weapons");
        if (std::ranges::find(k_SubClasses, recipe.GetWord(3)) == std::end(k_SubClasses))
            throw SampleError(recipe.GetPlace(), '"' + recipe.GetWord(3) + "\" is no sub-class of weapons");
        m_places = ReadPlaces(recipe, recipe.FindWord("at"));
        m_picture = QuoteMedia(recipe.GetPlace(), recipe.FindWord("picture") + ".bmp", m_game);
        m_needsHands = recipe.Has("hands");
        m_isAmmoless = recipe.Has("ammoless");
        // Text lines after this one gather for the weapons that follow them in the family.
        m_text.clear();
    }

    void AddWeapon(const Recipe& recipe)
    {
        const std::string& code = recipe.GetWord(0);
        const KeywordEntry* token = LookupKeyword(k_WeaponTokens, code);
        if (token == nullptr || token->token < k_FirstWeaponToken)
            throw SampleError(recipe.GetPlace(), '"' + code + "\" is no weapon that the game knows");
        if (!m_codes.insert(code).second)
            throw SampleError(recipe.GetPlace(), code + " is there twice");
        // A set, so that a weapon whose two names are equal doesn't clash with itself.
        for (const std::string& name : std::set { recipe.GetWord(1), recipe.GetWord(2) }) {
            if (!m_names.insert(name).second)
                throw SampleError(recipe.GetPlace(), "another weapon of this category is called \"" + name + '"');
        }

        const Place& place = recipe.GetPlace();
        const std::string name = Quote(place, recipe.GetWord(2), 63);
        m_table += FormatText("%s %s %d %g %d\n", code.c_str(), name.c_str(), recipe.GetInteger(4), recipe.GetNumber(5),
            recipe.GetInteger(3));

        const std::string model = ToLower(code) + ".mdl";
        m_models.push_back(model);
        // Three kinds with hands, else all nine; the count goes into the entry's head and must
        // match the lines written below.
        const auto kinds = std::span(k_Kinds).first(m_needsHands ? k_KindsWithHands : std::size(k_Kinds));
        m_inventory += "+ " + m_class + ' ' + code + ' ' + Quote(place, recipe.GetWord(1), 63) + ' ' + name + ' '
            + m_picture
            + FormatText(
                " %zu %d %d %d\n{\n", kinds.size(), recipe.GetInteger(7), recipe.GetInteger(8), recipe.GetInteger(6));
        for (const char* kind : kinds)
            m_inventory += FormatText("\t%s %s 0X%04X\n", kind, model.c_str(), m_places);
        m_inventory += m_isAmmoless ? "\tammoless\n}\n" : "}\n";
        // The numbers are added to a copy, so m_text stays the same for the next weapon.
        m_inventory += Quote(place, m_text + DescribeNumbers(recipe)) + '\n';
    }

    std::string DescribeNumbers(const Recipe& recipe) const
    {
        const std::string size = FormatText("\n\nFor machines of size %d and up. ", recipe.GetInteger(3));
        return size + (m_isAmmoless ? "Needs no ammunition." : FormatText("%d rounds a load.", recipe.GetInteger(6)));
    }

    const GameFolder& m_game;
    std::string m_table, m_inventory;
    std::set<std::string> m_codes, m_names; // names: of the category
    std::vector<std::string> m_models;

    std::string m_category;
    // Of the family.
    std::string m_class, m_picture, m_text;
    unsigned m_places = 0;
    bool m_needsHands = false, m_isAmmoless = false;
};

} // namespace

WeaponTexts MakeWeaponTexts(const std::filesystem::path& file, const GameFolder& game)
{
    WeaponWriter writer(game);
    for (const Recipe& recipe : ReadRecipes(file))
        writer.Read(recipe);
    return writer.Finish({ file, 0 });
}
