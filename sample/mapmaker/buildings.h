#pragma once

#include "description.h"
#include "shape.h"

namespace mapmaker {

/// A timber-framed house that stands on the origin, its door towards -z. The styles 0 to 2 differ in size and colour.
Shape MakeHouse(int style);

/// A passage under a mound of rock, open at its first point.
void AddCave(const Description::Cave& cave, Shape& outside, Shape& inside);

}   // namespace mapmaker
