/*
 * Makes a grid of cubes, gives each a height from noise or from the red channel of a picture, and
 * picks its material by that height. CreateCube fills _cubeList; the later steps work on that list
 * and pass their results on through the cubes' own positions. SetY writes the heights,
 * CreateBoxBoolArray turns them into the occupancy grid, and SetMat reads both, so new heights
 * call for the other two again. CreateFilledCube hangs columns below the tops, and therefore comes
 * after SetY.
 */
#include "devtools/level/random_map_maker.h"

#include "engine/core/log.h"
#include "engine/maths/random.h"
#include "engine/physics/colliders.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/renderer.h"

namespace devtools {

namespace {

constexpr double mostCubes = 1e6;
// Keeps the flags within about 125 MB, and their indices within an int.
constexpr double mostPlaces = 1e9;   // a bit each

void CheckCount(double count, double most, const char* what)
{
    // Negated, so that a NaN, which fails every such comparison, is refused too.
    if (!(count <= most))
        throw std::invalid_argument("RandomMapMaker: at most " + ToText(most) + " " + what + " expected, found " +
                                    ToText(count));
}

/// How many whole numbers from 0 lie below the limit.
int CountBelow(float limit)
{
    // Checked before the cast, since converting a float that an int can't hold is undefined. A
    // limit of 2.5 gives 3, for 0, 1 and 2; a negative one gives 0.
    CheckCount(limit, mostCubes, "cubes in a row");
    return static_cast<int>(std::ceil(std::max(limit, 0.0f)));
}

/// The pixel at a fraction of a side; what lies outside is moved to the edge.
std::size_t PixelAt(float fraction, int side)
{
    // With a side of 4, a fraction of 0.5 gives 2; a fraction of 1 would give 4, one past the last
    // pixel, and becomes 3.
    return static_cast<std::size_t>(std::min(static_cast<int>(Clamp01(fraction) * static_cast<float>(side)), side - 1));
}

// The order is that of the indices into m_bands, by which SetMat chooses. The edge slot below must
// stay last, since band.back() fetches it.
constexpr const char* bandNames[] = {"_heightest", "_middle", "_lowest"};
constexpr const char* slotNames[] = {"Mat01", "Mat02", "Mat03", "Mat04", "Mat05", "EdgeMat"};

}   // namespace

void RandomMapMaker::Describe(ClassRecord<RandomMapMaker>& c)
{
    c.Field("_width", &RandomMapMaker::_width);
    c.Field("_depth", &RandomMapMaker::_depth);
    c.Field("_maxHeight", &RandomMapMaker::_maxHeight);
    c.Field("_isPerlinNoiseMap", &RandomMapMaker::_isPerlinNoiseMap);
    c.Field("_heightMap", &RandomMapMaker::_heightMap);
    c.Field("_relief", &RandomMapMaker::_relief);
    c.Field("_isSmoothness", &RandomMapMaker::_isSmoothness);
    c.Field("_mapSize", &RandomMapMaker::_mapSize);
    c.Field("_fixedPosition", &RandomMapMaker::_fixedPosition);
    c.Field("_needToCollider", &RandomMapMaker::_needToCollider);
    for (std::size_t band = 0; band < std::size(bandNames); ++band) {
        for (std::size_t slot = 0; slot < std::size(slotNames); ++slot) {
            // One property for each pair, such as "_middleMat02" for band 1 and slot 1. The
            // lambdas copy the indices, which are gone once the loops end.
            c.Property(
                std::string(bandNames[band]) + slotNames[slot],
                [band, slot](RandomMapMaker& maker) { return maker.m_bands[band][slot]; },
                [band, slot](RandomMapMaker& maker, AssetRef<Material> material) {
                    maker.m_bands[band][slot] = std::move(material);
                });
        }
    }
    c.Field("_heightestProportion", &RandomMapMaker::_heightestProportion);
    c.Field("_middleProportion", &RandomMapMaker::_middleProportion);
    c.Field("_filledHeight", &RandomMapMaker::_filledHeight);
    c.Field("_filledMat", &RandomMapMaker::_filledMat);
    // Scripts may set the seeds, to get a landscape once more.
    c.Computed("_seedX", &RandomMapMaker::_seedX, [](RandomMapMaker& maker, float seed) { maker._seedX = seed; });
    c.Computed("_seedZ", &RandomMapMaker::_seedZ, [](RandomMapMaker& maker, float seed) { maker._seedZ = seed; });
    c.Property("_cubeList", &RandomMapMaker::_cubeList);
    c.Property("_filledCubeList", &RandomMapMaker::_filledCubeList);
    c.Method("CreateCube", &RandomMapMaker::CreateCube);
    c.Method("DestroyCube", &RandomMapMaker::DestroyCube);
    c.Method("CreateFilledCube", &RandomMapMaker::CreateFilledCube);
    c.Method("DestroyFilledCube", &RandomMapMaker::DestroyFilledCube);
    c.Method("GetHeightPixels", &RandomMapMaker::GetHeightPixels);
    c.Method("SetY", &RandomMapMaker::SetY);
    c.Method("CreateBoxBoolArray", &RandomMapMaker::CreateBoxBoolArray);
    c.Method("SetMat", &RandomMapMaker::SetMat);
    c.Method("SettingsChanged", &RandomMapMaker::SettingsChanged);
}

void RandomMapMaker::Enabled()
{
    _cubeList.clear();
    _filledCubeList.clear();
    if (_fixedPosition)
        Transform().SetPosition({});
    Transform().SetLocalScale(Vector3::One() * _mapSize);
    _seedX = GlobalRandom().Fraction() * 100;
    _seedZ = GlobalRandom().Fraction() * 100;
    // With 0 as the first argument, std::max turns a NaN into 0 as well.
    _maxHeight = std::max(0.0f, _maxHeight);
    GetHeightPixels();
}

// Works on the cubes that exist already: a new _width or _depth changes their number only through
// DestroyCube and CreateCube.
void RandomMapMaker::SettingsChanged()
{
    _maxHeight = std::max(0.0f, _maxHeight);
    GetHeightPixels();
    SetY();
    CreateBoxBoolArray();
    SetMat();
}

GameObject& RandomMapMaker::AddCube()
{
    GameObject& cube = CreatePrimitive(Primitive::Cube);
    cube.Transform().SetParent(&Transform(), false);
    // Read while the cube is made, so a later change of the setting leaves existing cubes as they
    // are.
    if (!_needToCollider)
        DestroyNow(cube.Get<BoxCollider>());
    return cube;
}

void RandomMapMaker::DestroyAll(Cubes& cubes)
{
    // The list is emptied before the first cube goes, so code that runs during the destruction
    // doesn't find a half-destroyed list.
    for (const Handle<GameObject>& cube : std::exchange(cubes, {}))
        DestroyNow(cube.Get());
}

// The methods that walk through the top cubes dereference the handles without a test, so they call
// this first.
bool RandomMapMaker::HasCubes()
{
    std::erase(_cubeList, nullptr);
    return !_cubeList.empty();
}

void RandomMapMaker::CreateCube()
{
    const int width = CountBelow(_width), depth = CountBelow(_depth);
    // Multiplied as a double, because two sides of up to a million each would overflow an int. It
    // comes before the clear, so a throw keeps the list.
    CheckCount(static_cast<double>(width) * depth, mostCubes, "cubes");
    _cubeList.clear();
    for (int x = 0; x < width; ++x) {
        for (int z = 0; z < depth; ++z) {
            GameObject& cube = AddCube();
            cube.Transform().SetLocalPosition({static_cast<float>(x), 0, static_cast<float>(z)});
            _cubeList.push_back(&cube);
        }
    }
}

void RandomMapMaker::CreateFilledCube()
{
    if (!HasCubes())
        return;
    // Each cube at or above the level gets one below it.
    const float level = _maxHeight * _filledHeight;
    // With a level of 0, a top at 3 gets floor(3) + 1 = 4 cubes, at 2, 1, 0 and -1; a top at -1
    // gets none.
    auto countUnder = [&](const Vector3& top) { return top.y >= level ? std::floor(top.y - level) + 1 : 0; };
    // All columns are added up first, so that too many cubes throw before one is made.
    double count = 0;
    for (const Handle<GameObject>& top : _cubeList)
        count += countUnder(top->Position());
    CheckCount(count, mostCubes, "cubes");

    _filledCubeList.clear();
    for (const Handle<GameObject>& top : _cubeList) {
        const Vector3 place = top->Position();
        // A float counts in exact steps here, since the check above holds it to a million, well
        // below 2^24.
        for (float down = 1; down <= countUnder(place); ++down) {
            GameObject& cube = AddCube();
            cube.SetPosition({place.x, place.y - down, place.z});
            if (_filledMat)
                cube.Get<MeshRenderer>()->SetSharedMaterial(_filledMat);
            _filledCubeList.push_back(&cube);
        }
    }
}

void RandomMapMaker::GetHeightPixels()
{
    if (_isPerlinNoiseMap || !_heightMap)
        return;
    _pixels = _heightMap->Pixels();
    // Lets SetY notice that another map has been assigned since.
    m_pixelSource = _heightMap.Get();
}

float RandomMapMaker::HeightAt(float x, float z)
{
    if (_isPerlinNoiseMap)
        return Noise((x + _seedX) / _relief, (z + _seedZ) / _relief) * _maxHeight;
    if (!_heightMap) {
        // From here on the noise branch answers: the first cube gets 0, and the others in the same
        // pass of SetY already get noise.
        _isPerlinNoiseMap = true;
        Log::Message("放入高度图，且设置为可读写。");
        return 0;
    }
    const int width = _heightMap->Width(), height = _heightMap->Height();
    const std::size_t row = static_cast<std::size_t>(width) * PixelAt(z / _depth, height);
    // With a grid of 50 by 50 and a map of 100 by 100, x = 25 and z = 10 give column 50 of row 20,
    // so index 2050. A red of 51 there gives a fifth of _maxHeight.
    return _maxHeight * _pixels.at(PixelAt(x / _width, width) + row).r / 255;
}

void RandomMapMaker::SetY()
{
    if (!HasCubes())
        return;
    // Without a map HeightAt switches to noise midway, so _relief is checked for that case too.
    // Its reciprocal isn't finite for 0 or a NaN.
    if (_isPerlinNoiseMap || !_heightMap) {
        if (!IsFinite(1 / _relief))
            throw std::invalid_argument("RandomMapMaker: _relief divides, and can't be " + ToText(_relief));
    } else if (m_pixelSource.Get() != _heightMap.Get() ||
               std::ssize(_pixels) != _heightMap->Width() * _heightMap->Height()) {
        GetHeightPixels();
    }

    // Heights are gathered first and applied afterwards, so a throw in between leaves each cube
    // where it was.
    std::vector<Vector3> places;
    for (const Handle<GameObject>& cube : _cubeList) {
        Vector3& place = places.emplace_back(cube->Transform().LocalPosition());
        const float height = HeightAt(place.x, place.z);
        if (!IsFinite(height))
            throw std::invalid_argument("RandomMapMaker: the settings give a height of " + ToText(height));
        place.y = _isSmoothness ? height : static_cast<float>(Round(height));
    }
    for (std::size_t i = 0; i < places.size(); ++i)
        _cubeList[i]->Transform().SetLocalPosition(places[i]);
}

void RandomMapMaker::CreateBoxBoolArray()
{
    if (!HasCubes())
        return;
    // Starting at 0 gives the grid at least one layer. A highest top at 3 makes four layers, 0 to
    // 3.
    float highest = 0;
    for (const Handle<GameObject>& cube : _cubeList)
        highest = std::max(highest, cube->Transform().LocalPosition().y);
    boxBoolArray = Occupancy(CountBelow(_width), CountBelow(highest + 1), CountBelow(_depth));
    for (const Handle<GameObject>& cube : _cubeList) {
        const Vector3& place = cube->Transform().LocalPosition();
        boxBoolArray.OccupyColumn(Narrow<int>(place.x), Narrow<int>(place.y), Narrow<int>(place.z));
    }
}

// Looks at the cube's own height: a neighbouring column that reaches 2 leaves a side of a cube at
// 3 free, one that reaches 5 doesn't. Cubes on the border count as edges, since places outside the
// grid are free. CreateBoxBoolArray must have run for the present heights.
bool RandomMapMaker::HasFreeSide(const Vector3& place) const
{
    auto isFree = [&](float dx, float dz) {
        return !boxBoolArray.IsOccupied(Narrow<int>(place.x + dx), Narrow<int>(place.y), Narrow<int>(place.z + dz));
    };
    return isFree(0, 1) || isFree(0, -1) || isFree(-1, 0) || isFree(1, 0);
}

// Skips a random number of filled slots, so gaps are allowed: with slots 1, 3 and 4 filled and
// `before` at 1, it passes slot 1 and returns slot 3. One of the first five must be filled, or
// there would be nothing to dereference; SetMat makes sure of that.
const AssetRef<Material>& RandomMapMaker::AnyVariant(const Band& band)
{
    const auto count = std::ranges::count_if(band.begin(), band.end() - 1, [](const auto& slot) { return bool(slot); });
    int before = GlobalRandom().Int(0, static_cast<int>(count));
    return *std::ranges::find_if(band, [&](const auto& slot) { return slot && before-- == 0; });
}

void RandomMapMaker::SetMat()
{
    if (!HasCubes() || !std::ranges::all_of(m_bands, [](const Band& band) { return bool(band.front()); }))
        return;
    for (const Handle<GameObject>& cube : _cubeList) {
        const Vector3& place = cube->Transform().LocalPosition();
        // With a _maxHeight of 10 and proportions of 0.3 and 0.2, height 4 takes band 0, 3 takes
        // band 1 and 2 takes band 2: a limit itself belongs to the band below.
        const Band& band = m_bands[place.y > _maxHeight * _heightestProportion ? 0
                                   : place.y > _maxHeight * _middleProportion  ? 1
                                                                               : 2];
        const AssetRef<Material>& edge = band.back();
        if (MeshRenderer* renderer = cube->Get<MeshRenderer>())
            renderer->SetSharedMaterial(edge && HasFreeSide(place) ? edge : AnyVariant(band));
    }
}

RandomMapMaker::Occupancy::Occupancy(int width, int height, int depth)
    : m_width(width), m_height(height), m_depth(depth)
{
    // Multiplied as doubles, since a product of three ints could overflow before it is checked.
    const double places = static_cast<double>(width) * height * depth;
    CheckCount(places, mostPlaces, "places");
    m_flags.resize(static_cast<std::size_t>(places));
}

bool RandomMapMaker::Occupancy::Has(int x, int y, int z) const
{
    return x >= 0 && x < m_width && y >= 0 && y < m_height && z >= 0 && z < m_depth;
}

std::size_t RandomMapMaker::Occupancy::Index(int x, int y, int z) const
{
    // y runs fastest, so a column lies in one piece. In a grid 50 wide and 4 high, x = 2, y = 1
    // and z = 3 give (3 * 50 + 2) * 4 + 1 = 609. Holds only for places that Has accepts.
    return static_cast<std::size_t>((z * m_width + x) * m_height + y);
}

void RandomMapMaker::Occupancy::OccupyColumn(int x, int y, int z)
{
    // Ends below y = 0. A start outside the grid, such as a cube beyond a reduced _width, marks
    // nothing.
    for (; Has(x, y, z); --y)
        m_flags[Index(x, y, z)] = true;
}

}   // namespace devtools
