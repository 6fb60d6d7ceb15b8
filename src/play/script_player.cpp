#include "play/script_player.h"

#include "controls/list_box.h"
#include "core/base/text.h"
#include "core/layout/registry.h"
#include "core/ui/control.h"
#include "shell/controls/list_items.h"
#include "shell/controls/popup_list.h"

#include <algorithm>
#include <utility>

static constexpr u32 k_Moment = 40; // milliseconds between two movements: a few frames
static constexpr u32 k_QuickMoment = 20;

ScriptPlayer::ScriptPlayer(plat::HeadlessMachine& machine, std::string script, std::string pictureFolder)
    : m_machine(machine)
    , m_script(std::move(script))
    , m_pictures(std::move(pictureFolder))
{
    m_machine.GetClock().OnWait([this] { Play(); });
}

ScriptPlayer::~ScriptPlayer()
{
    m_machine.GetClock().OnWait(nullptr);
}

bool ScriptPlayer::IsDone() const
{
    return SkipBlanks(m_script).empty() && m_moves.empty() && m_failure.empty();
}

// ---- the play -------------------------------------------------------------------------------------------------------

void ScriptPlayer::Play()
{
    if (!m_failure.empty() || plat::NowMs() - m_pauseStart < m_pause)
        return;
    while (m_moves.empty() && !m_script.empty() && m_failure.empty())
        ReadLine();
    if (!m_failure.empty())
        return;
    if (m_moves.empty()) {
        Fail("the script has ended, the program has not");
        return;
    }

    Pause(k_Moment);
    Move move = std::move(m_moves.front());
    m_moves.pop_front();
    if (!move() && m_failure.empty())
        m_moves.push_front(std::move(move));
}

void ScriptPlayer::Do(std::function<void()> move)
{
    m_moves.push_back([move = std::move(move)] {
        move();
        return true;
    });
}

void ScriptPlayer::Pause(u32 ms)
{
    m_pauseStart = plat::NowMs();
    m_pause = ms;
}

// Leaves a picture, and the program.
void ScriptPlayer::Fail(const std::string& what)
{
    m_failure = std::to_string(m_line) + ": " + what;
    m_moves.clear();
    m_machine.GetPicture().Save(m_pictures + "/failure.png");
    m_machine.GetPlayer().CloseWindow();
}

// ---- lines ----------------------------------------------------------------------------------------------------------

// Words, and texts in quotation marks, up to a comment.
static std::vector<std::string> SplitLine(std::string_view line)
{
    std::vector<std::string> words;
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

void ScriptPlayer::ReadLine()
{
    ++m_line;
    const std::size_t end = std::min(m_script.find('\n'), m_script.size());
    const Words words = SplitLine(std::string_view(m_script).substr(0, end));
    m_script.erase(0, end + 1);
    if (!words.empty())
        Start(words);
}

void ScriptPlayer::Start(const Words& words)
{
    plat::Player& player = m_machine.GetPlayer();
    const std::string& verb = words[0];
    const std::string argument = words.size() > 1 ? words[1] : "";
    if (verb == "wait")
        Do([this, argument] { Pause(static_cast<u32>(ParseInt(argument))); });
    else if (verb == "until" && words.size() == 4)
        StartUntil(words);
    else if (verb == "expect" && words.size() >= 3)
        CheckNow(words);
    else if (verb == "drag" && words.size() >= 4)
        StartDrag(words);
    else if ((verb == "click" || verb == "rightclick" || verb == "doubleclick" || verb == "hold") && words.size() >= 2)
        StartClick(words);
    else if (verb == "key")
        Do([this, &player, argument] {
            if (!player.TapKey(argument))
                Fail("there is no key " + argument);
        });
    else if (verb == "type")
        Do([&player, argument] { player.Type(argument); });
    else if (verb == "shot")
        Do([this, argument] {
            if (!m_machine.GetPicture().Save(m_pictures + "/" + argument))
                Fail("the picture cannot be written");
        });
    else if (verb == "close")
        Do([&player] { player.CloseWindow(); });
    else
        Fail("not understood: " + verb);
}

// ---- what is on the screen ------------------------------------------------------------------------------------------

static bool IsShown(const ozu_Region* region)
{
    for (; region != nullptr; region = region->GetParent()) {
        if (region->IsHidden())
            return false;
    }
    return true;
}

static ozu_Region* FindText(ozu_Region& region, std::string_view text)
{
    const auto* control = dynamic_cast<ozu_Control*>(&region);
    if (control != nullptr && IsShown(control) && control->GetText() == text)
        return &region;
    for (ozu_Region* child : region.GetChildren()) {
        if (ozu_Region* found = FindText(*child, text))
            return found;
    }
    return nullptr;
}

static i32 CountRows(const ozu_Region* region) // -1: it is no list
{
    if (const auto* list = dynamic_cast<const ozu_ListBox*>(region))
        return list->GetRowCount();
    const auto* popup = dynamic_cast<const PopupList*>(region);
    return popup != nullptr ? popup->GetItemCount() : -1;
}

static ozu_Region* GetRow(const ozu_Region* region, i32 row)
{
    if (row < 0 || row >= CountRows(region))
        return nullptr;
    if (const auto* list = dynamic_cast<const ozu_ListBox*>(region))
        return list->GetItem(row);
    return static_cast<const PopupList*>(region)->GetItemAt(row);
}

std::optional<plat::Point> ScriptPlayer::GetPlace(Target target)
{
    ozu_Region* region = ozu_Ldl::GetRegion(target[0].c_str());
    if (region != nullptr && target.size() == 2)
        region = FindText(*region, target[1]);
    else if (target.size() == 3 && target[1] == "row")
        region = GetRow(region, ParseInt(target[2]) - 1);
    if (region == nullptr || !IsShown(region)) {
        Fail(target[0] + " is not on the screen");
        return std::nullopt;
    }
    plat::Point place { region->GetWidth() / 2, region->GetHeight() / 2 };
    for (const ozu_Region* each = region; each != nullptr; each = each->GetParent()) {
        place.x += each->GetX();
        place.y += each->GetY();
    }
    return place;
}

// ---- looking --------------------------------------------------------------------------------------------------------

static bool IsState(const std::string& state)
{
    return state == "shown" || state == "hidden" || state == "enabled" || state == "disabled";
}

static bool IsIn(const std::string& state, const std::string& name)
{
    const ozu_Region* region = ozu_Ldl::GetRegion(name.c_str());
    const bool shown = region != nullptr && IsShown(region);
    if (state == "shown" || state == "hidden")
        return shown == (state == "shown");
    return shown && region->IsDisabled() == (state == "disabled");
}

void ScriptPlayer::CheckNow(const Words& words)
{
    const std::string& what = words[1];
    const std::string& name = words[2];
    const ozu_Region* region = ozu_Ldl::GetRegion(name.c_str());
    if (IsState(what)) {
        if (!IsIn(what, name))
            Fail(name + " is not " + what);
    } else if (what == "text" && words.size() == 4) {
        const auto* control = dynamic_cast<const ozu_Control*>(region);
        const std::string text = control != nullptr ? control->GetText() : "";
        if (text != words[3])
            Fail(name + " shows \"" + text + "\"");
    } else if (what == "rows" && words.size() == 4) {
        if (CountRows(region) != ParseInt(words[3]))
            Fail(name + " has " + std::to_string(CountRows(region)) + " rows");
    } else {
        Fail("not understood: expect " + what);
    }
}

void ScriptPlayer::StartUntil(const Words& words)
{
    if (!IsState(words[1])) {
        Fail("not understood: until " + words[1]);
        return;
    }
    m_moves.push_back([this, words, start = plat::NowMs()] {
        const bool holds = IsIn(words[1], words[2]);
        if (!holds && plat::NowMs() - start > static_cast<u32>(ParseInt(words[3])))
            Fail(words[2] + " is still not " + words[1]);
        return holds;
    });
}

// ---- hands ----------------------------------------------------------------------------------------------------------

void ScriptPlayer::StartClick(const Words& words)
{
    plat::Player& player = m_machine.GetPlayer();
    const bool holds = words[0] == "hold" && words.size() == 3;
    const auto button = words[0] == "rightclick" ? plat::Player::Right : plat::Player::Left;
    const Words target(words.begin() + 1, holds ? words.begin() + 2 : words.end());
    Do([this, &player, target] {
        if (const auto place = GetPlace(target))
            player.MoveTo(*place);
    });
    if (words[0] == "doubleclick") {
        const auto quickly = [&](auto move) {
            Do([this, move] {
                move();
                Pause(k_QuickMoment);
            });
        };
        quickly([&player] { player.Press(); });
        quickly([&player] { player.Release(); });
    }
    Do([&player, button] { player.Press(button); });
    if (holds)
        Do([this, ms = ParseInt(words[2])] { Pause(static_cast<u32>(ms)); });
    Do([&player, button] { player.Release(button); });
}

void ScriptPlayer::StartDrag(const Words& words)
{
    constexpr i32 k_Steps = 8;
    const auto from = GetPlace(Target(words).subspan(1, 1));
    if (!from)
        return;
    plat::Point way;
    if (words[2] == "by" && words.size() == 5) {
        way = { ParseInt(words[3]), ParseInt(words[4]) };
    } else if (const auto to = GetPlace(Target(words).subspan(3))) {
        way = { to->x - from->x, to->y - from->y };
    } else {
        return;
    }
    plat::Player& player = m_machine.GetPlayer();
    Do([&player, from] { player.MoveTo(*from); });
    Do([&player] { player.Press(); });
    for (i32 step = 1; step <= k_Steps; ++step)
        Do([&player, to = plat::Point { from->x + way.x * step / k_Steps, from->y + way.y * step / k_Steps }] {
            player.MoveTo(to);
        });
    Do([&player] { player.Release(); });
}
