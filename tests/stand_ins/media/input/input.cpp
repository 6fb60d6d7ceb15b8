/*
 * Taking and giving back the input succeeds without touching a device.
 */
#include "media/input/input.h"

i32 ozu_Input::Acquire()
{
    return result::k_Ok;
}

i32 ozu_Input::Unacquire()
{
    return result::k_Ok;
}
