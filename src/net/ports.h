// What a modem or a serial cable is set up with.
#pragma once

#include "core/base/text.h"
#include "net/dp/dp.h"
#include "net/record_list.h"

#include <string>

// Two texts in one record. The constructors set no key, so ReplaceOrAdd would compare only what
// NetKey starts with.
class NetStringPair : public NetKey
{
public:
    NetStringPair() = default;
    NetStringPair(std::string first, std::string second)
        : m_first(std::move(first))
        , m_second(std::move(second))
    { }

    const std::string& GetFirst() const { return m_first; }
    void SetFirst(std::string text) { m_first = std::move(text); }
    const std::string& GetSecond() const { return m_second; } // what a modem dials
    void SetSecond(std::string text) { m_second = std::move(text); }

private:
    std::string m_first, m_second;
};

// A port as the library described it, with the speed and the init text that NetTransport::SetPort
// reads from it. The constructors set no key, which is why NetCommPortList fills itself with
// Append, where keys are not compared.
class NetCommPort : public NetKey
{
public:
    NetCommPort() = default;
    // The init text is cut without notice: of 200 characters the first 127 are kept.
    NetCommPort(const veln::dpPort& record, u32 speed, std::string_view initText)
        : m_record(record)
        , m_speed(speed)
        , m_initText(initText.substr(0, k_LongestInitText))
    { }

    const veln::dpPort& GetRecord() const { return m_record; }
    i32 GetNumber() const { return m_record.number; }
    std::string GetPortName() const { return GetField(m_record.name); }
    u32 GetSpeed() const { return m_speed; }
    const std::string& GetInitText() const { return m_initText; }

private:
    static constexpr std::size_t k_LongestInitText = 127;

    veln::dpPort m_record {};
    u32 m_speed = 0;
    std::string m_initText;
};

using NetStringPairList = NetRecordList<NetStringPair>;

class NetCommPortList : public NetRecordList<NetCommPort>
{
public:
    NetCommPortList() = default;
    // Asks the library during construction. The ports start with speed 0 and an empty init text.
    explicit NetCommPortList(const veln::dpFileInfo& transport); // the ports that it offers
};
