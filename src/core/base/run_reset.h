// Module state that outlives a call of ShellMain is put back by a line beside it:
//
//     static const RunReset k_Reset { [] { g_OpenPopupWindowId = -1; } };
#pragma once

class RunReset
{
public:
    using Reset = void (*)();

    explicit RunReset(Reset reset);

    // ShellMain calls this before anything else.
    static void RunAll();

private:
    Reset m_reset;
    const RunReset* m_next;
};
