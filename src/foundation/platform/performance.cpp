/*
 * Turns the GPU's name into a rank. The name is matched against known families, the number behind
 * the family's keyword is read, and the first table row that contains it gives the level. getRank
 * keeps its first result, while estimateRank works it out anew. Separate helpers compute ranks
 * from core counts and rates.
 */
#include "foundation/platform/performance.h"

#include "engine/files/text.h"
#include "foundation/platform/sys_info.h"

namespace foundation {

void HWInfoCfgData::Describe(ClassRecord<HWInfoCfgData>& c)
{
    c.Field("GPUName", &HWInfoCfgData::GPUName).Field("GFlops", &HWInfoCfgData::GFlops);
    c.Field("Chip", &HWInfoCfgData::Chip).Field("MODEL", &HWInfoCfgData::MODEL);
    c.Field("RankLevel", &HWInfoCfgData::RankLevel);
    // The argument types follow the struct's fields in their order of declaration; keep both in
    // step.
    c.Constructor<std::optional<std::string>, float, std::string, std::string, int>();
}

void Performance::Describe(ClassRecord<Performance>& c)
{
    c.Static("getRank", &getRank).Static("estimateRank", &estimateRank).StaticField("FXRank", &FXRank);
}

int Performance::getRank(const Rows& rows)
{
    // -1 can stand for "not worked out yet" because estimateRank never returns it.
    if (_devicePerformanceRank == -1)
        _devicePerformanceRank = estimateRank(rows);
    return _devicePerformanceRank;
}

int Performance::estimateRank(const Rows& rows)
{
    const int rank = estimateRankForRenderer(SysInfo::getGPUDeviceName(), rows);
    return rank == -1 ? 1 : rank;
}

int Performance::estimateRankForRenderer(std::string_view renderer, const Rows& rows)
{
    // The model number follows the keyword of its family.
    static constexpr struct
    {
        std::string_view sign;
        std::string_view keyword;
    } families[] = {{"powervr", "vr"},  {"power vr", "vr"}, {"adreno", "adreno"}, {"geforce", "tegra"},
                    {"tegra", "tegra"}, {"mali", "mali"},   {"gc", "gc"}};

    const std::string name = LowerCase(std::string(renderer));
    for (const auto& family : families) {
        if (name.find(family.sign) == std::string::npos)
            continue;
        const std::size_t keyword = name.find(family.keyword);
        if (keyword == std::string::npos)
            return 1;
        // Reading starts behind the keyword and skips to the next digits: "adreno (tm) 640" gives
        // 640, a name without digits gives 0.
        const int version =
            std::get<0>(SysInfo::transferString2IntFrom(name, static_cast<int>(keyword + family.keyword.size())));
        if (version == 0 && family.keyword == "tegra")
            return 5000;
        const int rank = getDrawPerformance(version, rows);
        // Only gc passes -1 on, so that callers can tell a missing row; estimateRank then makes it
        // 1.
        return rank == -1 && family.keyword != "gc" ? 1 : rank;
    }
    return 0;
}

int Performance::getDrawPerformance(int version, const Rows& rows)
{
    for (const HWInfoCfgData& row : rows) {
        if (!row.GPUName)
            throw std::invalid_argument("a row of the table of GPUs has no GPUName");
        if (row.GPUName->find(std::to_string(version)) != std::string::npos)
            return row.RankLevel;
    }
    return -1;
}

int Performance::rankWith(int gpuCoreNum, int pixelFillrate, int triangleRate)
{
    const auto cores = static_cast<float>(gpuCoreNum);
    // Three cores count as 0.75 * 3 = 2.25, so rates of 600 and 400 give 2250. Fractions are cut
    // off.
    return static_cast<int>(discountForMultiCore(cores) * cores * static_cast<float>(pixelFillrate + triangleRate));
}

void Performance::getClosedDrawPerformance(int version, const std::vector<std::array<int, 3>>& info, int& fillrate,
                                           int& triangelrate)
{
    // The nearest version wins only if the rows run from high to low: among 500, 400 and 300,
    // version 450 takes 400. For 200 no row returns early, and the rates of 300, written last,
    // remain.
    for (const auto& [rowVersion, rowFillrate, rowTriangleRate] : info) {
        fillrate = rowFillrate;
        triangelrate = rowTriangleRate;
        if (rowVersion <= version)
            return;
    }
}

}   // namespace foundation
