#include "client/entry_point.h"

namespace client {

void EntryPoint::Describe(ClassRecord<EntryPoint>& c)
{
    c.StaticField("SepFile", &SepFile);
}

}  // namespace client
