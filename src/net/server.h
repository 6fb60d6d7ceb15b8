/*
 * Pairs a server record from the library with its key, and declares the list that holds such
 * servers. NetServerList gives the server class as its list key, by which messages for other lists
 * are told apart. Its row methods stay abstract, so a class that draws the rows has to derive from
 * it.
 */
#pragma once

#include "net/record_listener.h"

#include <string>

// A game server that the player can choose.
class NetServer : public NetKey
{
public:
    NetServer() = default;
    NetServer(const veln::ServerFields& record, const NetKeyData& key)
        : NetKey(key)
        , m_record(record)
    { }

    const veln::ServerFields& GetRecord() const { return m_record; }
    std::string GetName() const { return std::string(veln::GetText(m_record.name)); }
    i16 GetWord2() const { return static_cast<i16>(m_record.ping); }
    i16 GetWord76() const { return static_cast<i16>(m_record.players); }

private:
    veln::ServerFields m_record;
};

class NetServerList : public NetRecordListener<NetServer>
{
public:
    bool OnNetMessage(const NetMessage& message) override;

protected:
    NetServerList()
        : NetRecordListener(veln::k_ClassServer)
    { }
};
