/*
 * Checks that a counted control deletes itself at its last release, and that inversion turns the
 * sign of its value but not of the raw one.
 */
#include "bindings/input_control.h"

#include <gtest/gtest.h>

TEST(InputControl, LivesUntilItsLastUserReleasesIt)
{
    struct Watched : InputControl
    {
        explicit Watched(bool* gone)
            : InputControl(0.25f)
            , m_gone(gone)
        { }
        ~Watched() override { *m_gone = true; }
        bool* m_gone;
    };
    bool gone = false;
    auto* control = new Watched(&gone);
    // A new control already counts one user; this makes two.
    control->AddRef();
    EXPECT_EQ(control->Release(), 1u);
    EXPECT_FALSE(gone);

    control->SetInverted(true);
    EXPECT_EQ(control->GetValue(), -0.25f);
    EXPECT_EQ(control->GetRawValue(), 0.25f);
    control->SetInverted(false);
    EXPECT_EQ(control->GetValue(), 0.25f);

    EXPECT_EQ(control->Release(), 0u);
    EXPECT_TRUE(gone);
}
