#include "foundation/foundation.h"

#include "foundation/curves.h"
#include "foundation/main_thread_task.h"

namespace foundation {

void DescribeFoundation(client::ScriptRegistry& r)
{
    r.Class<MainThreadTask>().Class<SCurve>().Class<XCurve>();
}

}   // namespace foundation
