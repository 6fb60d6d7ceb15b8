/*
 * Makes up a script while it is being played and hands it to ScriptPlayer a few lines at a time.
 * When the base has no lines left it calls ReadMore, which first looks for a fault, then asks
 * MakeUpStep for a random step or, once enough lines have been played, GoHome for the next step
 * towards EXIT. What is made up goes into the script file before it is read, and m_step counts its
 * lines, so the number in a failure is the line in that file. A random draw that is added, dropped
 * or moved changes what a seed plays from there on.
 */
#include "play/restless_player.h"

#include "net/missions.h"
#include "net/session_state.h"
#include "play/shell_rules.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "ui/registry.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>

namespace {

struct Step
{
    u32 weight; // how often
    const char* lines;
};

} // namespace

// What he does. TARGET is something on the screen, KEY a key, TEXT a text. Only the first line may name a target: it
// may be gone after it.
static constexpr Step k_Steps[] = {
    { 40, "click TARGET\n" },
    { 8, "doubleclick TARGET\n" },
    { 12, "rightclick TARGET\n" },
    { 3, "hold TARGET 900\n" },
    { 3, "drag TARGET by 40 0\n" },
    { 3, "drag TARGET by 90 60\nkey Escape\nkey KEY\n" },
    { 3, "drag TARGET by -10 200\n" },
    { 2, "drag TARGET by -600 -400\n" },
    { 3, "wheel TARGET -3\n" },
    { 2, "wheel TARGET 2\n" },
    { 2, "point TARGET\nwait 900\n" },
    { 20, "click TARGET\ntype TEXT\n" },
    { 3, "click TARGET\ntype TEXT\nkey Enter\n" },
    { 8, "type TEXT\nkey Enter\n" },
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

// What others on the network do meanwhile. PEER is one of them, GAME one of their games or his, NAME his own.
static constexpr Step k_CompanySteps[] = {
    { 20, "peer PEER lobby\n" },
    { 40, "peer PEER create GAME \"\" KIND\n" },
    { 10, "peer PEER create GAME \"secret\"\n" },
    { 40, "peer PEER join GAME\n" },
    { 15, "peer PEER team 1\n" },
    { 15, "peer PEER team 2\n" },
    { 40, "peer PEER ready\n" },
    { 20, "peer PEER launch\n" },
    { 10, "peer PEER say \"<b>1 < 2\"\n" },
    { 3, "peer PEER say LINE\n" },
    { 3, "peer PEER kick NAME\n" },
    { 5, "peer PEER vanish\n" },
    { 2, "server stop\nwait 500\nserver start\n" },
    { 1, "server stop\n" },
    { 1, "server freeze\n" },
    { 20, "server start\n" },
};

// An entry listed twice comes twice as often: Escape has 2 chances in 16, Enter has 1.
static constexpr const char* k_Keys[] = { "Escape", "Escape", "Enter", "Tab", "Tab", "Space", "Up", "Down", "Left",
    "Right", "Backspace", "Delete", "Home", "End", "F1", "a" };

static constexpr const char* k_Peers[] = { "Ben", "Cleo", "Dov" };

// Each carries its own quotation marks, because SplitLine would otherwise cut at the blanks, and
// the lone blank would be no word at all.
static constexpr const char* k_Texts[]
    = { "\"Ana\"", "\"500\"", "\"Zo\xEB 2\"", "\" \"", "\"../SAVE\"", "\"a name longer than any field can take\"" };

// The base gets an empty script, so the very first line already comes from ReadMore. An even seed
// makes a player who favours what leads to other players, see ListTargets.
RestlessPlayer::RestlessPlayer(plat::HeadlessMachine& machine, plat::u32 seed, plat::u32 steps,
    const std::string& script, std::string pictureFolder)
    : ScriptPlayer(machine, "", std::move(pictureFolder))
    , m_random(seed)
    , m_steps(steps)
    , m_isSociable(seed % 2 == 0)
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
    // A step may have several lines, so the last random one can run past m_steps: with 9 of 10
    // played, a step of three lines ends at 12.
    const std::string lines = m_step < m_steps ? MakeUpStep() : GoHome();
    m_script << lines << std::flush; // the program may not survive them
    Read(lines, m_step + 1);
    m_step += static_cast<plat::u32>(std::ranges::count(lines, '\n'));
}

// The base's answer is dropped: it is false when nothing is waiting and nothing has failed, which
// here just means that ReadMore has not made up the next lines yet.
bool RestlessPlayer::PlayMission(LaunchRecord* record)
{
    ScriptPlayer::PlayMission(record);
    return GetFailure().empty();
}

// He may meet EXIT early, and is not done then.
bool RestlessPlayer::StartsAgain()
{
    // Lines still waiting are played before this one, which the base needs to start the program
    // once more. After EXIT on the main menu none is added, and the play ends.
    if (!m_leaves && GetFailure().empty()) {
        m_script << "again\n";
        Read("again\n", ++m_step);
    }
    return ScriptPlayer::StartsAgain();
}

// ---- at random ------------------------------------------------------------------------------------------------------

static void AddTarget(const std::string& name, std::vector<std::string>* targets)
{
    targets->push_back(name);
    ozu_Region* region = ozu_Ldl::GetRegion(name.c_str());
    for (i32 row = 1; row <= CountRows(region); ++row) {
        const std::string words[] = { name, "row", std::to_string(row) };
        if (IsOnScreen(FindTarget(words)))
            targets->push_back(Describe(words));
    }
}

// Depth first, a parent before its children. A region without a name or out of sight is not added
// itself, but its children are still visited.
static void AddTargets(const ozu_Region& region, std::vector<std::string>* targets)
{
    if (const std::string name = GetName(region); !name.empty() && IsOnScreen(&region))
        AddTarget(name, targets);
    for (const ozu_Region* child : region.GetChildren())
        AddTargets(*child, targets);
}

static bool IsCalled(const Answer& answer, std::initializer_list<const char*> names)
{
    return std::ranges::any_of(names, [&](const char* name) { return answer.control.ends_with(name); });
}

static bool LeadsBack(const Answer& answer)
{
    return answer.click == Action_back || answer.click == Action_MainMenu || answer.click == Action_exit
        || IsCalled(answer, { ".backbutton", ".cancelbutton", ".closebutton" });
}

static bool LeadsToOthers(const Answer& answer)
{
    return answer.click == Action_splash_multi_player
        || IsCalled(answer, { ".okbutton", ".createbutton", ".joinbutton", "playerslistbox" });
}

// Mostly what answers and leads on.
std::vector<std::string> RestlessPlayer::ListTargets()
{
    std::vector<std::string> targets;
    const auto& front = static_cast<const ozu_Window&>(**g_pUI->GetChildren().begin());
    if (front.IsCloseOnOutsideClick() && m_random() % 4 != 0)
        AddTargets(front, &targets); // a menu, which he has just opened
    if (targets.empty() && m_random() % 4 != 0) {
        for (const Answer& answer : GetAnswers()) {
            // Each such answer has one chance in six to become the whole list, so that PickTarget
            // must use it or one of its rows.
            if (m_isSociable && LeadsToOthers(answer) && m_random() % 6 == 0)
                return { answer.control };
            if (!LeadsBack(answer) || m_random() % 4 == 0)
                targets.push_back(answer.control);
        }
    }
    // When neither the menu nor the answers were chosen, or they gave nothing, everything named on
    // the screen counts.
    if (targets.empty())
        AddTargets(*g_pUI, &targets);
    return targets;
}

// Rather what lies in front, and what he has used less often.
std::string RestlessPlayer::PickTarget()
{
    const std::vector<std::string> targets = ListTargets();
    // The smaller of two draws favours low indexes: of 4 targets the first comes up 7 times in 16,
    // the last once.
    const std::size_t inFront = std::min(m_random() % targets.size(), m_random() % targets.size());
    const std::string &one = targets[inFront], &other = PickFrom(targets);
    // The other candidate is drawn evenly from the whole list and wins only if it has been used
    // less; a tie goes to the one in front.
    const std::string& target = m_uses[one] <= m_uses[other] ? one : other;
    ++m_uses[target];

    std::vector<std::string> parts;
    AddTarget(target, &parts);
    return PickFrom(parts);
}

// Calls pick anew for each occurrence, so a step with two KEYs gets two independent keys. The
// search resumes where the replacement begins, so the picked text must not contain the word
// itself.
static void Replace(std::string* lines, std::string_view word, const auto& pick)
{
    for (std::size_t at = lines->find(word); at != lines->npos; at = lines->find(word, at))
        lines->replace(at, word.size(), pick());
}

static const char* PickStep(std::span<const Step> steps, std::mt19937& random)
{
    u32 weight = 0;
    for (const Step& step : steps)
        weight += step.weight;
    // Walks along the weights until the draw falls into one. With 40, 8 and 12, a draw of 45
    // leaves 5 after the first step and stops at the second. The draw is below the sum, so the
    // walk ends inside the table.
    auto left = static_cast<u32>(random() % weight);
    const Step* step = steps.data();
    for (; left >= step->weight; ++step)
        left -= step->weight;
    return step->lines;
}

// Keeps a text with blanks, or an empty one, as one word of the line. SplitLine knows no escape,
// so the text must not hold a quotation mark.
static std::string Quote(const std::string& text)
{
    return '"' + text + '"';
}

std::string RestlessPlayer::PickGame()
{
    return Quote(m_random() % 2 == 0 ? g_CurrentSession.GetName() : PickFrom(k_Peers));
}

std::string RestlessPlayer::MakeUpStep()
{
    // Films and options are not all that there is.
    const bool isEscapeOpen = g_pShellApp->GetWindows().IsWindowShown(window_id::k_Escape);
    if ((IsFilmPlaying() && m_random() % 2 == 0) || (isEscapeOpen && m_random() % 8 == 0))
        return "key Escape\n";
    const bool isOnline = g_pShellApp->GetFlag(app_flag::k_Multiplayer);
    if (isOnline && GetAnswers().size() < 2 && m_random() % 8 != 0)
        return "wait 1000\n"; // until he is where he wants to be
    const bool isForOthers = isOnline && m_random() % 3 == 0;
    std::string lines = isForOthers ? PickStep(k_CompanySteps, m_random) : PickStep(k_Steps, m_random);
    Replace(&lines, "TARGET", [this] { return PickTarget(); });
    // Needs TARGET filled in already, as the row comes with it. With right in front, click becomes
    // rightclick, a verb of its own.
    if (lines.starts_with("click") && lines.find(" row ") != lines.npos && m_random() % 2 == 0)
        lines.insert(0, "right"); // it may have a menu
    Replace(&lines, "KEY", [this] { return PickFrom(k_Keys); });
    Replace(&lines, "TEXT", [this] { return PickFrom(k_Texts); });
    Replace(&lines, "PEER", [this] { return PickFrom(k_Peers); });
    Replace(&lines, "GAME", [this] { return PickGame(); });
    Replace(&lines, "KIND", [this] { return std::to_string(m_random() % k_NetGameTypes); });
    Replace(&lines, "NAME", [] { return Quote(g_NetLocalPlayer.GetName()); });
    Replace(&lines, "LINE", [] { return Quote(std::string(300, 'W')); });
    return lines;
}

// ---- the way home ---------------------------------------------------------------------------------------------------

// Escape and BACK lead to the main menu, and EXIT ends the program. Dialogs want an answer first.
std::string RestlessPlayer::GoHome()
{
    constexpr plat::u32 k_LongestWay = 60;
    // The click on EXIT ends with the pause k_Look, so being asked for more after it means that
    // the program is still running.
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
        // Set before the click is played: from now on StartsAgain adds no again line, and another
        // call of this method fails.
        m_leaves = true;
        return "click exit.exit\n";
    }
    if (isEscapeOpen && m_random() % 2 == 0)
        return "key Escape\n";
    for (const auto click : { Action_back, Action_MainMenu }) {
        if (const auto answer = find(click); answer != answers.end())
            return "click " + answer->control + "\n";
    }
    // For what offers neither way back, such as a dialog: odd calls click a random answer, even
    // ones press Escape, so a screen that ignores one gets the other next.
    return answers.empty() || m_wayHome % 2 == 0 ? "key Escape\n" : "click " + PickFrom(answers).control + "\n";
}
