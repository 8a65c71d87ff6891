#include "engine/device/screen.h"
#include "engine/files/file.h"
#include "foundation/platform/platform_config.h"
#include "net/dir_client.h"
#include "startup/assets_folder.h"
#include "startup/bank_index.h"
#include "startup/game_update_manager.h"
#include "startup/program_update.h"
#include "startup/screens/ec_update_ui_manager.h"
#include "startup/screens/update_choose_box.h"
#include "startup/update_fixture.h"
#include "startup/update_texts.h"

namespace startup {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(UpdateTexts, SizesHaveOneDecimalAndAUnit)
{
    const std::pair<std::int64_t, const char*> cases[] = {{0, "0.0 B"},        {1023, "1023.0 B"},
                                                          {1024, "1.0 KB"},    {1536, "1.5 KB"},
                                                          {1 << 20, "1.0 MB"}, {1LL << 41, "2048.0 GB"}};
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(FormatFileSize(bytes), text);
    EXPECT_EQ(FillText("{0} and {0}", "{0}!"), "{0}! and {0}!");
}

TEST(BankIndexes, AreComparedInTheirOrder)
{
    // "a1" is the bank a with the hash 1.
    const auto indexOf = [](std::string_view banks) {
        std::string text;
        for (std::size_t i = 0; i < banks.size(); i += 3)
            text += std::string{banks[i], ',', banks[i + 1]} + ",7\n";
        return text + "1";
    };
    const struct
    {
        const char *server, *local, *changed;
    } cases[] = {
        {"a1 b1", "a1 b1", ""},  {"a1 b2", "a1 b1", "b"}, {"a1 b1 c1", "a1 c1", "b"},     {"c1", "a1 b1 c1", ""},
        {"b1 a1", "a1 b1", "a"}, {"a1 b1", "", "ab"},     {"b2 a1 c1", "a1 b1 c1", "ba"}, {"b1 a2", "a1 b1 a2", ""},
        {"a1 a1", "a1", "a"},    {"A1", "a1", "A"}};
    for (const auto& [server, local, changed] : cases) {
        const std::string serverText = indexOf(server), localText = indexOf(local);
        std::string names;
        for (const BankIndex::Entry& bank : BankIndex::Parse(serverText, BankIndex::Sizes::Required)
                                                .ChangedSince(BankIndex::Parse(localText, BankIndex::Sizes::Ignored)))
            names += bank.name;
        EXPECT_EQ(names, changed) << server << " against " << local;
    }
}

TEST(BankIndexes, AreRefusedUnlessInTheFormat)
{
    for (const char* text : {"12", "a,h,5\n 12 ", "a,h,5\r\n12\r\n",
                             "\xEF\xBB\xBF"
                             "12",
                             "a,h,5000000000,more\n12\n"})
        EXPECT_EQ(BankIndex::Parse(text, BankIndex::Sizes::Required).version, 12) << text;
    for (const char* text : {"", "a,h,5", "a,h,5\n12\n\n", "a,h\n12", "a,h,\n12", "a,h,-1\n12", "a,h,5x\n12", "\n12"})
        EXPECT_THROW(BankIndex::Parse(text, BankIndex::Sizes::Required), std::runtime_error) << text;
    EXPECT_EQ(BankIndex::Parse("a,h\n12", BankIndex::Sizes::Ignored).entries.size(), 1);
}

TEST(ProgramVersions, TheNewestStandsInTheFirstLineOfTheList)
{
    const std::pair<const char*, const char*> cases[] = {{"client/1.6.2\r\n1/9.9.9", "1.6.2"},
                                                         {"1.6.2", "1.6.2"},
                                                         {"2.0.0/ 1.6.2.7", "1.6.2"},
                                                         {"1.6.2/1.6\n.3", "0.0.0"},
                                                         {"", "0.0.0"}};
    for (const auto& [list, version] : cases) {
        net::DirClient::Instance().Info().versionList_str = list;
        EXPECT_EQ(ProgramUpdate::GetNewestVersion().ToString(), version) << list;
    }
}

using UpdateSteps = UpdateFixture;

TEST_F(UpdateSteps, TheResetFollowsTheMiddleNumbers)
{
    const struct
    {
        const char *program, *patched;
        bool deletes;
    } cases[] = {{"1.5.0", "project:x\nres:1.5.3", false},
                 {"1.5.0", "project:x\r\nres:1.4.0\r\n", true},
                 {"1.5.0", "project:x\nres:2.6.0", true},
                 {"1.5.0", "", true},
                 {"1.0.0", "", false},
                 {"1.5.0", "res:1.4.0", false},
                 {"1.5.0", "project:x\nres:1.x.0", false},
                 {"1.5.0", nullptr, false},
                 {"none", "project:x\nres:1.4.0", false}};
    ClaimAssetsFolder();
    folder.Write("outside/kept", "");
    const auto reset = [&](const std::string& program, const char* patched) {
        Folder::Delete(folder / "a/patcher");
        for (const char* file : {"a/x.sv", "a/x.SV", "a/sub/x.sv"})
            folder.Write(file, "");
        std::error_code isThere;
        std::filesystem::create_directory_symlink(folder / "outside", folder / "a/link", isThere);
        folder.Write("streamingassets/res_base/res_base_version.xml", "<v value='" + program + "'/>");
        if (patched)
            folder.Write("a/patcher/config/game_ver.sw", patched);
        GameUpdateManager::DeletePersistentDataIfNecessary();
        EXPECT_TRUE(folder.Has("a/x.sv") && folder.Has("outside/kept"));
        EXPECT_EQ(folder.Has("a/x.SV"), folder.Has("a/sub/x.sv"));
        return !folder.Has("a/x.SV");
    };
    for (const auto& [program, patched, deletes] : cases)
        EXPECT_EQ(reset(program, patched), deletes) << program << " " << (patched ? patched : "no file");

    script::EntryPointSettings::SepFile = true;
    EXPECT_FALSE(reset("1.5.0", "")) << "a developer's files";
    script::EntryPointSettings::SepFile = false;
    File::Delete(folder / "a/client_folder.sv");
    EXPECT_FALSE(reset("1.5.0", "")) << "somebody else's folder";
}

TEST_F(UpdateSteps, BoxesAnswerWithTheirButton)
{
    using Type = MessageBoxType;
    using Result = MessageBoxResult;
    const std::tuple<Type, const char*, Result> cases[] = {{Type::OK, "MB_OK/Btn_OK", Result::OK},
                                                           {Type::YES_NO, "MB_YESNO/Btn_Yes", Result::YES},
                                                           {Type::YES_NO, "MB_YESNO/Btn_No", Result::NO},
                                                           {Type::OK_CANCEL, "MB_OKCANCEL/Btn_OK", Result::OK},
                                                           {Type::OK_CANCEL, "MB_OKCANCEL/Btn_Cancel", Result::CANCEL},
                                                           {Type::None, nullptr, Result::None}};
    for (const auto& [type, button, expected] : cases) {
        auto result = Result::YES;
        Job job = UpdateMessageBox::Pop("text", type, &result);
        EXPECT_TRUE(job.Step());
        Frame::Run(0.01);
        EXPECT_EQ(Screen::SleepTimeout(), Screen::NeverSleeps);
        if (button)
            Click(std::string("panel_updatemessagebox/Widget/") + button);
        else
            ECUpdateUIManagerInstance::Value().Destroy();
        Frame::Run(0.01);
        EXPECT_FALSE(job.Step());
        EXPECT_EQ(result, expected);
        EXPECT_EQ(Screen::SleepTimeout(), Screen::SleepsAsTheSystemSays);
    }
}

TEST_F(UpdateSteps, TheStyleOfTheAppStoresUpdateIsChosen)
{
    using Style = UpdateChooseBox::YYBUpdateStyle;
    for (const auto& [button, expected] : {std::pair("Btn_Type01", Style::InGame), {"Btn_Type02", Style::PopYYB}}) {
        Style style = Style::None;
        Job job = UpdateChooseBox::ChooseYYBUpdateStyle(style);
        EXPECT_TRUE(job.Step());
        Click(std::string("panel_updatechoose/Widget/Group_UpdateTypeChoose/") + button);
        EXPECT_FALSE(job.Step());
        EXPECT_EQ(style, expected);
        Frame::Run(0.01);
    }
}

TEST_F(UpdateSteps, AMissingTemplateIsNamed)
{
    Resources::SetFolder(folder / "none");
    EXPECT_EQ(ECUpdateUIManagerInstance::Value().CreateDialog("ui/prefab/panel_update"), nullptr);
    EXPECT_THAT([] { UpdateMessageBox::Show("text"); },
                ThrowsMessage<std::runtime_error>(HasSubstr("ui/prefab/panel_updatemessagebox")));
    Resources::SetFolder(RESOURCES);
}

TEST_F(UpdateSteps, TheQuestionAboutAMobileNetworkRecordsNoAnswer)
{
    bool isAllowed = false;
    const auto confirm = [&] { return GameUpdateManager::Instance().ConfirmWirelessDownloading(isAllowed); };
    EXPECT_TRUE(!confirm().Step() && isAllowed);

    foundation::EntryPointCache::IsWirelessNetwork = true;
    for (const bool answer : {false, true}) {
        Job job = confirm();
        EXPECT_TRUE(job.Step());
        Click(std::string("panel_updatemessagebox/Widget/MB_YESNO/") + (answer ? "Btn_Yes" : "Btn_No"));
        Frame::Run(0.01);
        EXPECT_FALSE(job.Step());
        EXPECT_EQ(isAllowed, answer);
    }
    foundation::EntryPointCache::IsWirelessNetwork = false;
}

TEST_F(UpdateSteps, TheVersionDocumentCanComeFromAnAddressOfItsOwn)
{
    pugi::xml_node config = foundation::PlatformConfig::GetAllConfig().append_child("program_get_version");
    pugi::xml_attribute method = config.append_attribute("method");
    config.append_attribute("url") = server.Url("/own.xml").c_str();
    std::optional<std::string> text = "old";
    method = "ask";
    EXPECT_THAT([&] { ProgramUpdate::GetProgramNewestVersionInfo(text).Step(); },
                ThrowsMessage<std::runtime_error>(HasSubstr("unsupported program_get_version method: ask")));

    method = "get_by_url";
    RunToEnd(ProgramUpdate::GetProgramNewestVersionInfo(text));
    EXPECT_EQ(text, std::nullopt);
    EXPECT_THAT(log.back(), HasSubstr("Failed to download version file: " + server.Url("/own.xml")));
    server.Put("/own.xml", "<v/>");
    RunToEnd(ProgramUpdate::GetProgramNewestVersionInfo(text));
    EXPECT_EQ(text, "<v/>");
}

}   // namespace
}   // namespace startup
