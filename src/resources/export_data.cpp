/*
 * Describes the stored fields of the texture sizes, and converts the map into a list of JSON texts
 * before a store and back after a load.
 */
#include "resources/export_data.h"

#include "engine/assets/json.h"

namespace resources {

void TextureSizeData::Describe(ClassRecord<TextureSizeData>& c)
{
    c.Value();
    c.Field("resId", &TextureSizeData::resId);
    c.Field("size", &TextureSizeData::size);
}

void TextureSizeExportData::Describe(ClassRecord<TextureSizeExportData>& c)
{
    c.Field("jsonStrList", &TextureSizeExportData::jsonStrList);
    c.BeforeStore([](TextureSizeExportData& self) {
        // Both directions begin empty, so that a repeated store or load doesn't add to old
        // entries.
        self.jsonStrList.clear();
        for (auto& [resId, data] : self.datas)
            self.jsonStrList.push_back(RecordToJson(data));
    });
    c.AfterLoad([](TextureSizeExportData& self) {
        self.datas.clear();
        for (const std::string& text : self.jsonStrList) {
            const auto data = RecordFromJson<TextureSizeData>(text);
            // The list carries no separate keys, so the id comes from the record itself.
            self.datas[data.resId] = data;
        }
    });
}

}   // namespace resources
