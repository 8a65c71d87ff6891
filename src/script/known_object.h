#pragma once

#include "script/script_values.h"

namespace script {

/// An argument that must be an object that scripts were given; null when it is destroyed by now, or no T. Throws for any
/// other value.
template <class T>
T* KnownObject(Arguments& in, int position)
{
    const ObjectRef* object = in.Find(position);
    if (!object)
        throw std::invalid_argument(in.MissingText(position, ClassOf<T>()));
    return object->As<T>();
}

/// The same for an argument that may be anything: null unless it is a living T.
template <class T>
T* ObjectIfAny(Arguments& in, int position)
{
    const ObjectRef* object = in.Find(position);
    return object ? object->As<T>() : nullptr;
}

}   // namespace script
