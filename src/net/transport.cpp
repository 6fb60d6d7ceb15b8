/*
 * Describes the ways to connect that the library offers, and collects the player's settings for
 * each. NetTransportList enumerates them, Add sorts out those not offered and classifies the rest,
 * and the setters fill in port, speed and texts. GetParams then puts everything together for the
 * library. A setter that does not fit the kind returns k_NotSupported and changes nothing.
 */
#include "net/transport.h"

#include "platform/platform.h"

static constexpr u16 k_IsOffered = 0x01, k_IsInternet = 0x20; // capabilities A
static constexpr u16 k_CableBits = 0x84, k_SerialBits = 0x04; // capabilities B

NetTransport::Kind NetTransport::Classify(const veln::dpDriverInfo& driver)
{
    // Both bits have to be set for a modem: 0x84 is a modem, 0x04 alone a serial cable, and 0x80
    // alone goes on to the internet test.
    switch (driver.capsB & k_CableBits) {
    case k_SerialBits: return k_Serial;
    case k_CableBits: return k_Modem;
    default: return (driver.capsA & k_IsInternet) != 0 ? k_Internet : k_Lan;
    }
}

NetTransport::NetTransport(
    Kind kind, const veln::dpFileInfo& file, const veln::dpDriverInfo& driver, const NetKeyData& key)
    : NetKey(key)
    , m_kind(kind)
    , m_status(kind == k_Lan ? k_Ready : k_Made)
    , m_file(file)
    , m_driver(driver)
{
    // Static, because m_params keeps a pointer to it after the constructor has returned.
    static constexpr u32 k_GoOn = 0; // nobody breaks off a call
    m_params.size = sizeof m_params;
    m_params.created = plat::NowMs();
    m_params.unused40 = 1;
    if (kind == k_Modem) {
        m_params.modem = 12345;
        m_params.abort = &k_GoOn;
    }
}

veln::dpParams NetTransport::GetParams() const
{
    // The text pointers are set in the returned copy only. Held in m_params, they would still
    // point into the old transport's strings after a transport is copied. A text that was never
    // set goes out as null.
    veln::dpParams params = m_params;
    params.dialString = m_dialString ? m_dialString->c_str() : nullptr;
    params.initText = m_initText ? m_initText->c_str() : nullptr;
    return params;
}

i32 NetTransport::SetPort(const NetCommPort& port)
{
    if (m_kind != k_Modem && m_kind != k_Serial)
        return k_NotSupported;
    m_params.port = static_cast<u32>(port.GetNumber());
    m_params.speed = port.GetSpeed();
    // A serial cable gets an empty text, not a missing one, so GetParams passes a pointer to ""
    // and not null.
    m_initText = m_kind == k_Modem ? port.GetInitText() : std::string();
    if (m_kind == k_Modem)
        m_status = m_status == k_Made ? k_PortChosen : k_Ready;
    return 0;
}

i32 NetTransport::SetOption(u32 value)
{
    if (m_kind != k_Internet)
        return k_NotSupported;
    // The internet kind keeps its option in the port field. That starts at 0, so a first call with
    // 5 gives k_Changed and a second one with 5 gives 0.
    return std::exchange(m_params.port, value) != value ? k_Changed : 0;
}

i32 NetTransport::SetDialString(const NetStringPair* strings)
{
    if (m_kind != k_Modem)
        return k_NotSupported;
    m_dialString = strings != nullptr ? strings->GetSecond() : std::string();
    m_status = m_status == k_Made ? k_NumberChosen : k_Ready;
    return 0;
}

NetTransportList::NetTransportList()
{
    // The lambda captures nothing; the list reaches it through the untyped pointer that is handed
    // over beside it.
    const auto onTransport = [](const veln::dpFileInfo& file, const veln::dpDriverInfo& driver, void* list) {
        static_cast<NetTransportList*>(list)->Add(file, driver);
    };
    veln::dpEnumTransports("veln", onTransport, this);
}

void NetTransportList::Add(const veln::dpFileInfo& file, const veln::dpDriverInfo& driver)
{
    if ((driver.capsA & k_IsOffered) == 0)
        return;
    // Each offered transport gets a new key, so ReplaceOrAdd appends it and does not overwrite an
    // earlier one.
    m_lastKey.Increment();
    ReplaceOrAdd(NetTransport(NetTransport::Classify(driver), file, driver, m_lastKey));
}
