/*
 * Creates a connection once, from a ticker's callback, and announces it through m_isDone, which is
 * set only after the handle has been written.
 */
#include "net/connector.h"

static constexpr u32 k_DelayMs = 10;

NetConnector::NetConnector(const NetTransport& transport)
    : m_transport(transport)
    , m_ticker(plat::Current().GetClock().Every(k_DelayMs, [this] { Connect(); }))
{ }

NetConnector::~NetConnector()
{
    // The ticker ends first, so that Connect cannot write m_handle while it is being destroyed.
    m_ticker.reset();
    veln::dpDestroy(m_handle);
}

void NetConnector::Connect()
{
    if (m_isDone)
        return;
    const veln::dpParams params = m_transport.GetParams();
    veln::dpCreate(&m_handle, &m_transport.GetLibraryInfo(), &params, nullptr);
    m_isDone = true;
}
