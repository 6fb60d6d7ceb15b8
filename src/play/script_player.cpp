/*
 * Plays a script against the program from inside it: the clock calls Play while the program waits,
 * and each call makes at most one move. Read turns text into numbered lines, Start finds the
 * method for a line's verb, and that method acts at once or queues moves through Do and DoWithin.
 * A new line starts only when the queue is empty, so it comes after the moves of the one before.
 * Around this, PlayShell runs the shell, and PlayMission and StartsAgain carry on with the lines
 * while the shell is gone. A failure empties the queue and stops the play.
 */
#include "play/script_player.h"

#include "controls/list_box.h"
#include "core/base/text.h"
#include "platform/keys.h"
#include "ui/app.h"

#include <algorithm>
#include <sstream>
#include <utility>

static constexpr u32 k_Moment = 40; // milliseconds between two movements: a few frames
static constexpr u32 k_Look = 200;  // after a click: sooner, the next press would make it a double click
// How long a target may take to appear, a launch to happen or the program to end before it counts
// as a failure.
static constexpr u32 k_Patience = 2000;

ScriptPlayer::ScriptPlayer(plat::HeadlessMachine& machine, std::string_view script, std::string pictureFolder)
    : m_machine(machine)
    , m_hands(machine.GetPlayer())
    , m_pictures(std::move(pictureFolder))
    , m_company(machine)
{
    Read(script);
    Pause(k_Moment);
    m_machine.GetClock().OnWait([this] { Play(); });
}

ScriptPlayer::~ScriptPlayer()
{
    // The clock holds a callback with this player's address and may outlive him.
    m_machine.GetClock().OnWait(nullptr);
}

bool ScriptPlayer::IsDone() const
{
    return m_lines.empty() && m_moves.empty() && m_failure.empty();
}

// ---- the play -------------------------------------------------------------------------------------------------------

void ScriptPlayer::Play()
{
    // Comes before the pause is looked at, so the others on the network go on while the hands
    // rest.
    m_company.Step();
    if (plat::NowMs() - m_pauseStart < m_pause)
        return;
    // Lines such as expect or mission can pass without queuing a move, so one call may start
    // several until one brings a move.
    while (m_moves.empty() && m_failure.empty()) {
        if (m_lines.empty())
            ReadMore();
        if (m_lines.empty() || !m_failure.empty())
            break;
        StartLine();
    }
    if (m_moves.empty()) {
        // On a real clock a program takes a while to go.
        if (m_endsProgram && plat::NowMs() - m_pauseStart >= k_Patience)
            EndProgram();
        return;
    }

    // Set before the move, as a move may set a longer pause of its own, which would be lost the
    // other way round.
    Pause(k_Moment);
    MakeMove();
}

bool ScriptPlayer::MakeMove()
{
    Move move = std::move(m_moves.front());
    // Taken out of the queue before it runs: a move may append others, as a drag does, or empty
    // the queue through Fail. One that has to wait goes back to the front and is tried again next
    // time, unless a failure has ended the play.
    m_moves.pop_front();
    const bool made = move();
    if (!made && m_failure.empty())
        m_moves.push_front(std::move(move));
    return made;
}

// The program has gone: the second half of a double click meets nobody.
void ScriptPlayer::FinishMoves()
{
    while (!m_moves.empty() && MakeMove()) { }
}

void ScriptPlayer::EndProgram()
{
    // Two stages, k_Patience apart: the first call fails, and Fail closes the window; if the
    // program is still there, the next one asks it to quit.
    if (m_failure.empty())
        Fail("the script has ended, the program has not");
    else
        g_pApp->RequestQuit(); // its own button did not help
    Pause(k_Patience);
}

// Leaves a picture, and the program.
void ScriptPlayer::Fail(const std::string& what)
{
    m_failure = std::to_string(m_line) + ": " + what;
    m_moves.clear();
    m_machine.GetPicture().Save(m_pictures + "/failure.png");
    if (m_endsProgram)
        m_hands.CloseWindow();
    Pause(k_Patience);
}

void ScriptPlayer::Pause(u32 ms)
{
    m_pauseStart = plat::NowMs();
    m_pause = ms;
}

void ScriptPlayer::Do(std::function<void()> move)
{
    m_moves.push_back([move = std::move(move)] {
        move();
        return true;
    });
}

// Queues a move that is repeated until complain returns an empty string. Time runs from the moment
// it is queued, and the limit matters only while there is a complaint, so a late success still
// counts.
void ScriptPlayer::DoWithin(u32 ms, std::function<std::string()> complain)
{
    m_moves.push_back([this, ms, complain = std::move(complain), start = plat::NowMs()] {
        const std::string complaint = complain();
        if (!complaint.empty() && plat::NowMs() - start > ms)
            Fail(complaint);
        return complaint.empty();
    });
}

// ---- the game around the shell --------------------------------------------------------------------------------------

std::string ScriptPlayer::PlayShell(plat::WindowId window, std::string_view commandLine)
{
    const auto playMission = [this](LaunchRecord* record) { return PlayMission(record); };
    do {
        if (!RunHost(ShellMain, window, commandLine, playMission))
            return "the shell did not end as it should";
    } while (StartsAgain());
    return m_failure;
}

static bool IsAboutLaunch(const std::vector<std::string>& words)
{
    return words.size() > 1 && (words[0] == "expect" || words[0] == "until") && words[1] == "launch";
}

void ScriptPlayer::CheckWhatIsLeft()
{
    if (g_nLiveObjects != 0)
        Fail("the program has ended and left " + std::to_string(g_nLiveObjects) + " objects");
    if (const auto faults = m_machine.GetFaults(); !faults.empty())
        Fail(faults.front());
}

bool ScriptPlayer::PlayMission(LaunchRecord* record)
{
    std::ostringstream launch;
    PrintLaunch(record->launch, launch);
    // Kept as text for the launch checks until the next line that points, presses a key, types or
    // uses the stick clears it.
    m_launch = launch.str();
    CheckWhatIsLeft();
    FinishMoves();
    // A mission line has to stand before the one that launches: from here on just the launch
    // checks are started before m_missionEnd is used.
    while (m_moves.empty() && !m_lines.empty() && IsAboutLaunch(m_lines.front().words)) {
        StartLine();
        FinishMoves();
    }
    if (m_missionEnd && !EndMission(*m_missionEnd, record))
        Fail(m_missionEnd->lost + " did not fly");
    // One mission line serves one launch; a later launch without its own skips EndMission.
    m_missionEnd.reset();
    return !IsDone();
}

bool ScriptPlayer::StartsAgain()
{
    CheckWhatIsLeft();
    FinishMoves();
    // Hands may go on without a program, eyes not.
    while (!m_again && m_moves.empty() && !m_lines.empty() && m_failure.empty()) {
        StartLine();
        FinishMoves();
    }
    // A line that has to wait for something on the screen stays in the queue and stops the loop
    // above. Without an again, whatever is left of the script is then a failure.
    if (!m_again && !IsDone() && m_failure.empty())
        Fail("the program has ended");
    // The check that again leaves in the queue would otherwise go on complaining in the next run
    // that the program still runs.
    m_moves.clear();
    Pause(k_Moment);
    return std::exchange(m_again, false);
}

// ---- lines ----------------------------------------------------------------------------------------------------------

// Words, and texts in quotation marks, up to a comment.
static std::vector<std::string> SplitLine(std::string_view line)
{
    std::vector<std::string> words;
    // Within quotation marks neither blanks nor # count: type "a # b" c gives type, a # b and c.
    // Two marks with nothing between them give an empty word, and a text without its closing mark
    // runs to the end of the line.
    for (line = SkipBlanks(line); !line.empty() && line.front() != '#'; line = SkipBlanks(line)) {
        if (line.front() != '"') {
            words.emplace_back(TakeWord(&line));
            continue;
        }
        const std::size_t end = std::min(line.find('"', 1), line.size());
        words.emplace_back(line.substr(1, end - 1));
        line.remove_prefix(std::min(end + 1, line.size()));
    }
    return words;
}

void ScriptPlayer::Read(std::string_view script, u32 firstLine)
{
    // Empty lines and comments are counted though not kept, so the number in a failure is that of
    // the line in the script.
    for (u32 number = firstLine; !script.empty(); ++number) {
        const std::size_t end = std::min(script.find('\n'), script.size());
        if (Words words = SplitLine(script.substr(0, end)); !words.empty())
            m_lines.push_back({ number, std::move(words) });
        script.remove_prefix(std::min(end + 1, script.size()));
    }
}

void ScriptPlayer::StartLine()
{
    const Line line = std::move(m_lines.front());
    m_lines.pop_front();
    m_line = line.number;
    Start(line.words);
}

void ScriptPlayer::Start(const Words& words)
{
    static constexpr struct
    {
        std::string_view verb;
        // Counts the verb too. The methods index words up to here without looking, and those that
        // need more check it themselves.
        std::size_t leastWords;
        void (ScriptPlayer::*start)(const Words& words);
    } k_Steps[] = {
        { "click", 2, &ScriptPlayer::StartClick },
        { "rightclick", 2, &ScriptPlayer::StartRightClick },
        { "doubleclick", 2, &ScriptPlayer::StartDoubleClick },
        { "hold", 3, &ScriptPlayer::StartHold },
        { "point", 2, &ScriptPlayer::StartPoint },
        { "press", 2, &ScriptPlayer::StartPress },
        { "release", 1, &ScriptPlayer::StartRelease },
        { "wheel", 3, &ScriptPlayer::StartWheel },
        { "drag", 4, &ScriptPlayer::StartDrag },
        { "key", 2, &ScriptPlayer::StartKey },
        { "type", 2, &ScriptPlayer::StartType },
        { "stick", 2, &ScriptPlayer::StartStick },
        { "expect", 3, &ScriptPlayer::StartExpect },
        { "until", 4, &ScriptPlayer::StartExpect },
        { "wait", 2, &ScriptPlayer::StartWait },
        { "shot", 2, &ScriptPlayer::StartShot },
        { "switch", 2, &ScriptPlayer::StartSwitch },
        { "peer", 3, &ScriptPlayer::StartCompany },
        { "server", 2, &ScriptPlayer::StartCompany },
        { "mission", 2, &ScriptPlayer::StartMission },
        { "close", 1, &ScriptPlayer::StartClose },
        { "again", 1, &ScriptPlayer::StartAgain },
    };
    const auto* step = std::ranges::find(k_Steps, words[0], [](const auto& each) { return each.verb; });
    if (step != std::end(k_Steps) && words.size() >= step->leastWords)
        (this->*step->start)(words);
    else
        FailToUnderstand(words);
}

void ScriptPlayer::FailToUnderstand(const Words& words)
{
    std::string line;
    for (const std::string& word : words)
        line += ' ' + word;
    Fail("not understood:" + line);
}

// ---- looking --------------------------------------------------------------------------------------------------------

namespace {

// What can be expected of a target, with how many words behind its name. Each answers with what is there instead.
struct Check
{
    std::string_view what;
    std::size_t values;
    std::string (*complain)(ozu_Region* region, const std::string& value);
};

} // namespace

static std::string ComplainUnless(bool holds, const char* otherwise)
{
    return holds ? "" : otherwise;
}

static constexpr Check k_Checks[] = {
    { "shown", 0, [](auto* region, auto&) { return ComplainUnless(IsOnScreen(region), "is not shown"); } },
    { "hidden", 0, [](auto* region, auto&) { return ComplainUnless(!IsOnScreen(region), "is shown"); } },
    { "enabled", 0,
        [](auto* region, auto&) {
            // Both this and disabled ask that the target is on the screen, so a hidden one is
            // neither.
            return ComplainUnless(IsOnScreen(region) && !region->IsDisabled(), "is not enabled");
        } },
    { "disabled", 0,
        [](auto* region, auto&) {
            return ComplainUnless(IsOnScreen(region) && region->IsDisabled(), "is not disabled");
        } },
    { "text", 1,
        [](auto* region, auto& text) {
            const std::string shown = GetShownText(region);
            return shown == text ? "" : "shows \"" + shown + '"';
        } },
    { "rows", 1,
        [](auto* region, auto& rows) {
            const i32 count = CountRows(region);
            return count == ParseInt(rows) ? "" : "has " + std::to_string(count) + " rows";
        } },
};

void ScriptPlayer::StartExpect(const Words& words)
{
    if (IsAboutLaunch(words)) {
        ExpectLaunch(words);
        return;
    }
    const bool waits = words[0] == "until";
    const auto* check = std::ranges::find(k_Checks, words[1], &Check::what);
    const std::size_t values = waits ? 1 : 0;
    if (check == std::end(k_Checks) || words.size() < 3 + values + check->values) {
        FailToUnderstand(words);
        return;
    }
    // A misspelt name would otherwise be taken for something hidden, and expect hidden would hold.
    if (!IsInLayout(words[2])) {
        Fail("the layout has no " + words[2]);
        return;
    }
    const auto last = words.end() - values;
    // In "until text list row 2 Ana 500", last stands at 500, the value is Ana, and the target is
    // list, row and 2.
    const Words target(words.begin() + 2, last - check->values);
    const auto complain = [=, value = *(last - 1)] {
        const std::string complaint = check->complain(FindTarget(target), value);
        return complaint.empty() ? "" : Describe(target) + ' ' + complaint;
    };
    if (waits)
        DoWithin(static_cast<u32>(ParseInt(words.back())), complain);
    else if (const std::string complaint = complain(); !complaint.empty())
        Fail(complaint);
}

void ScriptPlayer::ExpectLaunch(const Words& words)
{
    const bool waits = words[0] == "until";
    const Words wanted(words.begin() + 2, words.end() - (waits ? 1 : 0));
    DoWithin(waits ? static_cast<u32>(ParseInt(words.back())) : k_Patience, [this, wanted]() -> std::string {
        if (m_launch.empty())
            return "nothing was launched";
        const auto missing = std::ranges::find_if(
            wanted, [this](const std::string& word) { return m_launch.find(word) == m_launch.npos; });
        return missing == wanted.end() ? "" : "no \"" + *missing + "\" in this launch:\n" + m_launch;
    });
}

void ScriptPlayer::StartWait(const Words& words)
{
    Do([this, ms = ParseInt(words[1])] { Pause(static_cast<u32>(ms)); });
}

void ScriptPlayer::StartShot(const Words& words)
{
    Do([this, file = m_pictures + "/" + words[1]] {
        if (!m_machine.GetPicture().Save(file))
            Fail(file + " cannot be written");
    });
}

// ---- hands ----------------------------------------------------------------------------------------------------------

// Puts the pointer there. A drop-down opens first, and the wheel brings back a row that has scrolled away.
std::string ScriptPlayer::Reach(Target target)
{
    ozu_Region* region = FindTarget(target);
    if (IsOnScreen(region)) {
        m_hands.MoveTo(GetMiddle(*region));
        return "";
    }
    // While the target is out of reach, a try makes at most one step towards it and still returns
    // a complaint, which lets DoWithin call again a moment later.
    ozu_Region* owner = FindTarget(target.first(1));
    const ozu_ListBox* list = GetListBox(owner);
    if (region != nullptr && IsOnScreen(list)) {
        m_hands.MoveTo(GetMiddle(*list));
        // A row before the first visible one takes a notch of 1, any other -1: with rows from 5 on
        // in sight, row 2 gets 1 and a row below the visible ones gets -1.
        m_hands.TurnWheel(GetRowOf(*list, *region) < list->GetFirstRow() ? 1 : -1);
    } else if (region != nullptr && IsOnScreen(owner)) {
        m_hands.MoveTo(GetMiddle(*owner));
        m_hands.Press();
        m_hands.Release();
    }
    return Describe(target) + " is not on the screen";
}

void ScriptPlayer::StartPoint(const Words& words)
{
    // Forgets the last launch, so that a launch check after this line can only be met by a new
    // one.
    m_launch.clear();
    DoWithin(k_Patience, [this, target = Words(words.begin() + 1, words.end())] { return Reach(target); });
}

void ScriptPlayer::StartPress(const Words& words)
{
    StartPoint(words);
    Do([this] { m_hands.Press(); });
}

void ScriptPlayer::StartRelease(const Words&)
{
    Do([this] { m_hands.Release(); });
}

void ScriptPlayer::StartClick(const Words& words)
{
    StartPress(words);
    Do([this] {
        m_hands.Release();
        Pause(k_Look);
    });
}

void ScriptPlayer::StartRightClick(const Words& words)
{
    StartPoint(words);
    Do([this] { m_hands.Press(plat::Player::Right); });
    Do([this] {
        m_hands.Release(plat::Player::Right);
        Pause(k_Look);
    });
}

void ScriptPlayer::StartDoubleClick(const Words& words)
{
    constexpr u32 k_QuickMoment = 20;
    StartPoint(words);
    // The presses come about 40 ms apart: 20 with the button down and 20 up. Two calls of
    // StartClick would put the k_Look pause between them.
    for (i32 click = 0; click < 2; ++click) {
        Do([this] {
            m_hands.Press();
            Pause(k_QuickMoment);
        });
        Do([this, click] {
            m_hands.Release();
            Pause(click == 0 ? k_QuickMoment : k_Look);
        });
    }
}

void ScriptPlayer::StartHold(const Words& words)
{
    StartPress({ words.begin(), words.end() - 1 });
    // StartWait reads words[1], the time. The word before it, the last of the target, merely fills
    // the place of the verb.
    StartWait({ words.end() - 2, words.end() });
    StartRelease(words);
}

void ScriptPlayer::StartWheel(const Words& words)
{
    StartPoint({ words.begin(), words.end() - 1 });
    Do([this, notches = ParseInt(words.back())] { m_hands.TurnWheel(notches); });
}

void ScriptPlayer::StartDrag(const Words& words)
{
    const auto link = std::ranges::find_if(words, [](const auto& word) { return word == "to" || word == "by"; });
    const bool by = link != words.end() && *link == "by";
    // Counted from the link itself: by needs two numbers behind it, to needs a target. Without a
    // link the distance is 0, which fails too.
    if (words.end() - link < (by ? 3 : 2)) {
        FailToUnderstand(words);
        return;
    }
    StartPress({ words.begin(), link });
    // The goal is looked up when the button is already down, and just once: unlike the start, it
    // is not waited for.
    Do([this, by, to = Words(link + 1, words.end())] {
        const plat::Point start = m_machine.GetWindows().PointerPosition();
        if (by) {
            Drag(start, { start.x + ParseInt(to[0]), start.y + ParseInt(to[1]) });
            return;
        }
        const ozu_Region* region = FindTarget(to);
        if (IsOnScreen(region))
            Drag(start, GetMiddle(*region));
        else
            Fail(Describe(to) + " is not on the screen");
    });
}

void ScriptPlayer::Drag(plat::Point from, plat::Point to)
{
    constexpr i32 k_Steps = 8;
    for (i32 step = 1; step <= k_Steps; ++step) {
        // Multiplied before it is divided, so the eighth step lands on the goal: by 40 0 moves x
        // by 5, 10 and so on up to 40. The moves are appended while the last move of the line
        // runs, hence before the next line starts.
        const plat::Point next { from.x + (to.x - from.x) * step / k_Steps, from.y + (to.y - from.y) * step / k_Steps };
        Do([this, next] { m_hands.MoveTo(next); });
    }
    Do([this] { m_hands.Release(); });
}

void ScriptPlayer::StartKey(const Words& words)
{
    m_launch.clear();
    for (std::size_t i = 1; i < words.size(); ++i)
        Do([this, key = words[i]] {
            if (!m_hands.PressKey(key))
                Fail("there is no key " + key);
        });
    // In reverse order and down to index 1, as 0 is the verb: a line with keys A and B presses A,
    // B and releases B, A.
    for (std::size_t i = words.size(); --i > 0;)
        Do([this, key = words[i]] { m_hands.ReleaseKey(key); });
}

void ScriptPlayer::StartType(const Words& words)
{
    m_launch.clear();
    for (const char letter : words[1])
        Do([this, letter] { m_hands.Type({ &letter, 1 }); });
}

void ScriptPlayer::StartStick(const Words& words)
{
    constexpr u32 k_AllAxes = 0xFF, k_Hats = 1, k_Buttons = 8;
    m_launch.clear();
    if (words[1] == "plug") {
        m_stick = m_hands.PlugInStick(words.size() > 2 ? words[2] : "Stick", k_AllAxes, k_Hats, k_Buttons);
        return;
    }
    if (!m_stick) {
        Fail("there is no stick yet");
        return;
    }
    if (words[1] == "pull") {
        m_hands.PullOutStick(*std::exchange(m_stick, std::nullopt));
        return;
    }
    const auto objects = plat::StickObjects(k_AllAxes, k_Hats, k_Buttons);
    const auto object = std::ranges::find(objects, words.size() == 4 ? words[2] : "", &plat::Object::name);
    if (words[1] != "move" || object == objects.end()) {
        FailToUnderstand(words);
        return;
    }
    const i32 value = ParseInt(words[3]);
    // A button is either pressed or not, so 1 and 5 both become k_Pressed; other objects take the
    // number as it is.
    const bool pressed = object->kind == plat::Object::Kind::Button && value != 0;
    Do([this, offset = object->offset, value = pressed ? plat::k_Pressed : value] {
        m_hands.MoveStick(*m_stick, offset, value);
    });
}

// ---- the game and the program ---------------------------------------------------------------------------------------

void ScriptPlayer::StartSwitch(const Words& words)
{
    if (words[1] == "away")
        Do([this] { m_hands.SwitchAway(); });
    else if (words[1] == "back")
        Do([this] { m_hands.SwitchBack(); });
    else
        FailToUnderstand(words);
}

void ScriptPlayer::StartCompany(const Words& words)
{
    Do([this, words] {
        if (!m_company.Do(words))
            FailToUnderstand(words);
    });
}

void ScriptPlayer::StartMission(const Words& words)
{
    const auto result = FindOutcome(words[1]);
    const bool loses = words.size() == 4 && words[2] == "lost";
    // With lost and a name the line has four words, without them two; three are refused. The
    // result is just noted here and used when the next mission is played.
    if (result && (loses || words.size() == 2))
        m_missionEnd = { *result, loses ? words[3] : "" };
    else
        FailToUnderstand(words);
}

void ScriptPlayer::StartClose(const Words&)
{
    Do([this] { m_hands.CloseWindow(); });
}

void ScriptPlayer::StartAgain(const Words&)
{
    // Set at once, while the move below is never made: it holds up the play until the program has
    // ended and StartsAgain takes over, or fails after k_Patience.
    m_again = true;
    DoWithin(k_Patience, [] { return "the program still runs"; });
}
