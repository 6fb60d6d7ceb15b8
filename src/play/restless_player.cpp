#include "play/restless_player.h"

#include "core/ui/ui.h"
#include "play/shell_rules.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"

#include <algorithm>

// What he does, and how often. TARGET is something on the screen, KEY a key, TEXT a text. Only the first line may name
// a target: it may be gone after it.
static constexpr struct
{
    plat::u32 weight;
    const char* lines;
} k_Steps[] = {
    { 40, "click TARGET\n" },
    { 8, "doubleclick TARGET\n" },
    { 3, "rightclick TARGET\n" },
    { 3, "hold TARGET 900\n" },
    { 3, "drag TARGET by 40 0\n" },
    { 3, "drag TARGET by 90 60\nkey Escape\nkey KEY\n" },
    { 3, "drag TARGET by -10 200\n" },
    { 2, "drag TARGET by -600 -400\n" },
    { 3, "wheel TARGET -3\n" },
    { 2, "wheel TARGET 2\n" },
    { 2, "point TARGET\nwait 900\n" },
    { 8, "click TARGET\ntype TEXT\n" },
    { 3, "click TARGET\ntype TEXT\nkey Enter\n" },
    { 10, "key KEY\n" },
    { 6, "key KEY\nkey KEY\n" },
    { 3, "key Tab\nkey Enter\n" },
    { 5, "press TARGET\nkey KEY\nrelease\n" },
    { 2, "press TARGET\nswitch away\nrelease\nswitch back\n" },
    { 2, "press TARGET\nswitch away\nswitch back\nrelease\n" },
    { 2, "switch away\nwait 300\nswitch back\n" },
    { 1, "stick plug\nstick move \"Button 0\" 1\nstick move \"Button 0\" 0\nstick pull\n" },
    { 1, "mission success\n" },
    { 1, "mission partial\n" },
    { 1, "mission failure\n" },
};

static constexpr const char* k_Keys[] = { "Escape", "Escape", "Enter", "Tab", "Tab", "Space", "Up", "Down", "Left",
    "Right", "Backspace", "Delete", "Home", "End", "F1", "a" };

static constexpr const char* k_Texts[]
    = { "\"Ana\"", "\"Zo\xEB 2\"", "\" \"", "\"../SAVE\"", "\"a name longer than any field can take\"" };

RestlessPlayer::RestlessPlayer(plat::HeadlessMachine& machine, plat::u32 seed, plat::u32 steps,
    const std::string& script, std::string pictureFolder)
    : ScriptPlayer(machine, "", std::move(pictureFolder))
    , m_random(seed)
    , m_steps(steps)
    , m_script(script)
{ }

template <class Table> const auto& RestlessPlayer::PickFrom(const Table& table)
{
    return std::data(table)[m_random() % std::size(table)];
}

// ---- the play -------------------------------------------------------------------------------------------------------

void RestlessPlayer::ReadMore()
{
    if (const std::string fault = FindFault(); !fault.empty()) {
        Fail(fault);
        return;
    }
    const std::string lines = m_step < m_steps ? MakeUpStep() : GoHome();
    m_script << lines << std::flush; // the program may not survive them
    Read(lines, m_step + 1);
    m_step += static_cast<plat::u32>(std::ranges::count(lines, '\n'));
}

bool RestlessPlayer::PlayMission(LaunchRecord* record)
{
    ScriptPlayer::PlayMission(record);
    return GetFailure().empty();
}

// He may meet EXIT early, and is not done then.
bool RestlessPlayer::StartsAgain()
{
    if (!m_leaves && GetFailure().empty()) {
        m_script << "again\n";
        Read("again\n", ++m_step);
    }
    return ScriptPlayer::StartsAgain();
}

// ---- at random ------------------------------------------------------------------------------------------------------

static void AddTargets(ozu_Region& region, std::vector<std::string>* targets)
{
    if (const std::string name = GetName(region); !name.empty() && IsOnScreen(&region)) {
        targets->push_back(name);
        for (plat::i32 row = 1; row <= CountRows(&region); ++row) {
            const std::string words[] = { name, "row", std::to_string(row) };
            if (IsOnScreen(FindTarget(words)))
                targets->push_back(Describe(words));
        }
    }
    for (ozu_Region* child : region.GetChildren())
        AddTargets(*child, targets);
}

// Mostly something that answers.
std::string RestlessPlayer::PickTarget()
{
    const std::vector<Answer> answers = GetAnswers();
    if (!answers.empty() && m_random() % 2 == 0) {
        const Answer& answer = PickFrom(answers);
        if (answer.click != Action_exit || m_random() % 4 == 0)
            return answer.control;
    }
    std::vector<std::string> targets;
    AddTargets(*g_pUI, &targets);
    return PickFrom(targets);
}

static void Replace(std::string* lines, std::string_view word, const auto& pick)
{
    for (std::size_t at = lines->find(word); at != lines->npos; at = lines->find(word, at))
        lines->replace(at, word.size(), pick());
}

std::string RestlessPlayer::MakeUpStep()
{
    // Films and options are not all that there is.
    const bool isEscapeOpen = g_pShellApp->GetWindows().IsWindowShown(window_id::k_Escape);
    if ((IsFilmPlaying() && m_random() % 2 == 0) || (isEscapeOpen && m_random() % 8 == 0))
        return "key Escape\n";
    plat::u32 weight = 0;
    for (const auto& step : k_Steps)
        weight += step.weight;
    auto left = static_cast<plat::u32>(m_random() % weight);
    const auto* step = k_Steps;
    for (; left >= step->weight; ++step)
        left -= step->weight;

    std::string lines = step->lines;
    Replace(&lines, "TARGET", [this] { return PickTarget(); });
    Replace(&lines, "KEY", [this] { return PickFrom(k_Keys); });
    Replace(&lines, "TEXT", [this] { return PickFrom(k_Texts); });
    return lines;
}

// ---- the way home ---------------------------------------------------------------------------------------------------

// Escape and BACK lead to the main menu, and EXIT ends the program. Dialogs want an answer first.
std::string RestlessPlayer::GoHome()
{
    constexpr plat::u32 k_LongestWay = 60;
    if (m_leaves)
        Fail("EXIT does not end the program");
    else if (++m_wayHome > k_LongestWay)
        Fail("there is no way back to the main menu");
    if (!GetFailure().empty())
        return "";
    if (IsFilmPlaying())
        return "key Escape\n";

    const std::vector<Answer> answers = GetAnswers();
    const auto find = [&](auto* click) { return std::ranges::find(answers, click, &Answer::click); };
    const bool isEscapeOpen = g_pShellApp->GetWindows().IsWindowShown(window_id::k_Escape);
    if (g_pShellApp->GetWindows().IsWindowShown(window_id::k_SplashCredit) && !isEscapeOpen) {
        m_leaves = true;
        return "click exit.exit\n";
    }
    if (isEscapeOpen && m_random() % 2 == 0)
        return "key Escape\n";
    for (const auto click : { Action_back, Action_MainMenu }) {
        if (const auto answer = find(click); answer != answers.end())
            return "click " + answer->control + "\n";
    }
    return answers.empty() || m_wayHome % 2 == 0 ? "key Escape\n" : "click " + PickFrom(answers).control + "\n";
}
