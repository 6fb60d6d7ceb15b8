#pragma once

#include "net/ports.h"

#include <optional>

// A way to reach the others, with what the player has set up for it.
class NetTransport : public NetKey
{
public:
    enum Kind : u32 { k_Other = 0, k_Internet = 1, k_Lan = 2, k_Modem = 3, k_Serial = 4 };
    enum Status : u32 { k_Made = 3, k_PortChosen = 5, k_NumberChosen = 6, k_Ready = 12 };

    static constexpr i32 k_NotSupported = 13, k_Changed = 24; // results beside 0

    static Kind Classify(const veln::dpDriverInfo& driver);

    NetTransport(Kind kind, const veln::dpFileInfo& file, const veln::dpDriverInfo& driver, const NetKeyData& key = {});

    Kind GetKind() const { return m_kind; }
    Status GetStatus() const { return m_status; }
    std::string GetName() const { return GetField(m_driver.name); }
    void SetName(std::string_view name) { SetField(m_driver.name, name); }
    const veln::dpFileInfo& GetLibraryInfo() const { return m_file; }
    veln::dpParams GetParams() const; // its texts live as long as the transport

    i32 SetPort(const NetCommPort& port);            // a cable
    i32 SetOption(u32 value);                        // the internet; k_Changed: it was another one
    i32 SetDialString(const NetStringPair* strings); // a modem; null: an empty one

private:
    Kind m_kind;
    Status m_status;
    veln::dpFileInfo m_file;
    veln::dpDriverInfo m_driver;
    veln::dpParams m_params {};
    std::optional<std::string> m_dialString, m_initText;
};

// All that the library offers, in its order.
class NetTransportList : public NetRecordList<NetTransport>
{
public:
    NetTransportList();

private:
    void Add(const veln::dpFileInfo& file, const veln::dpDriverInfo& driver);

    NetKeyData m_lastKey = k_CounterStart;
};

// Whether the internet asks for a telephone call first. No machine of today does.
constexpr bool NeedsDialUp()
{
    return false;
}
