#pragma once

namespace native {

/// Long work of this library, cut into steps so that the caller can spread it over frames. Callers hold it as a handle.
class StepwiseAction
{
public:
    virtual ~StepwiseAction() = default;
    /// Does the next step; true while there are more.
    virtual bool Step() = 0;
};

/// Whether steps are left after this one; false for null.
inline bool exp_RunCoroutineActionStep(StepwiseAction* pAction)
{
    return pAction && pAction->Step();
}

/// Ends the action, finished or not. Accepts null.
inline void exp_DeleteCoroutineAction(StepwiseAction* pAction)
{
    delete pAction;
}

}   // namespace native
