// What the player moves or presses, as a value that several users share.
#pragma once

#include "core/base/types.h"

// Made with one user. The last one who releases it deletes it.
class RefObject
{
public:
    RefObject() = default;
    virtual ~RefObject() = default;
    RefObject(const RefObject&) = delete;
    RefObject& operator=(const RefObject&) = delete;

    RefObject* AddRef();
    u32 Release(); // how many users are left

    virtual bool IsValid() const { return m_valid; }
    virtual void Invalidate() { m_valid = false; }

private:
    u32 m_users = 1;
    bool m_valid = true;
};

class InputControl : public RefObject
{
public:
    explicit InputControl(f32 value = 0)
        : m_value(value)
    { }

    f32 GetRawValue() const { return m_value; }
    f32 GetValue() const { return m_inverted ? -m_value : m_value; }
    void SetInverted(bool inverted) { m_inverted = inverted; }

private:
    const f32 m_value;
    bool m_inverted = false;
};
