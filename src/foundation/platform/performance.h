#pragma once

#include "engine/core/classes/class_record.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace foundation {

using namespace engine;

/// A known GPU, as the scripts' table lists it. Its name and level decide about the rank.
struct HWInfoCfgData
{
    static void Describe(ClassRecord<HWInfoCfgData>& c);

    std::optional<std::string> GPUName;   // a look-up that reaches a row without one throws
    float GFlops = 0;
    std::string Chip;
    std::string MODEL;
    int RankLevel = 0;
};

/// How much the device can do, told by its GPU. Scripts choose the quality settings by it.
class Performance
{
public:
    using Rows = std::vector<HWInfoCfgData>;

    static void Describe(ClassRecord<Performance>& c);

    /// The level of the device, worked out with the first table that is passed and kept.
    static int getRank(const Rows& rows);
    /// At least 1 for a known family of GPUs, 0 for all others.
    static int estimateRank(const Rows& rows);
    /// The same for a GPU by its name; -1 for one without a row whose family is judged by its rows alone.
    static int estimateRankForRenderer(std::string_view renderer, const Rows& rows);
    /// The level of the first row whose name holds the model number, -1 without one: 64 is also found in "Adreno 640".
    static int getDrawPerformance(int version, const Rows& rows);

    // Ranks by figures in place of names.
    static float discountForMultiCore(float coreNum) { return (coreNum + 3) / (coreNum + 1) * 0.5f; }
    static int rankWith(int gpuCoreNum, int pixelFillrate, int triangleRate);
    /// Takes both rates from the first row (version, fill rate, triangle rate) whose version is at most `version`, else
    /// from the last. Without rows they stay as they are.
    static void getClosedDrawPerformance(int version, const std::vector<std::array<int, 3>>& info, int& fillrate,
                                         int& triangelrate);

    /// The share of their particles that effects may show.
    inline static float FXRank = 1;

private:
    inline static int _devicePerformanceRank = -1;
};

}   // namespace foundation
