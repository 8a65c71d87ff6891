#pragma once

#include "engine/files/xml.h"
#include "patch/version_info.h"
#include "startup/screens/update_panels.h"

#include <optional>

namespace startup {

struct ProgramVersionInfo
{
    int version = 0;
    std::string descriptionName;
    std::string descriptionContent;
};

/// The first two steps of the update: asks the server for its versions, and has an old program replaced. The server's
/// "version.xml" says how:
///
///     <version>
///         <maintenance status="false" reason=""/>
///         <update method="install" url="https://example.com/game.apk" md5="..."/>
///         <description content="What is new"/>
///     </version>
///
/// Main thread only. What a job takes by reference must outlive it.
struct ProgramUpdate
{
    struct VersionParam
    {
        int newestVersion = 0;              // the middle number
        std::string newestVersionContent;   // shown below the question
        std::string minimumResourceVersion;
        std::string updateMethod;   // "install", "open_url", "yyb", "pop_yyb" or "msg"
        std::string updateUrl;      // of the installer or the web page; for "msg" the text
        std::optional<std::string> updateMd5;
    };

    struct MaintenanceInfo
    {
        bool status = false;   // the servers are under maintenance
        std::string reason;
    };

    enum class ProgramsUpdateRetcode
    {
        NotSuccess = 0,
        Success = 1,
        Skip = 2,
        Fail = 3
    };

    /// Ends once DirClient has "version.txt" and a sound "version.xml". Until then it asks the player to try again.
    static Job GetDirInfoCoroutine(Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result);
    /// Ends only when the program is up to date, which the middle numbers decide. Else it asks until the player agrees,
    /// and runs UpdateProgram.
    static Job UpdateCoroutine(Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result,
                               MaintenanceInfo& maintenance);
    /// Ends only with Fail. Throws for an unknown method.
    static Job UpdateProgram(VersionParam param, Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result);
    /// Downloads the installer and starts it. Ends only on a platform that has none, with Fail.
    static Job InstallCoroutine(VersionParam param, Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result);

    /// What follows the "/" in the first line of "version.txt"; 0.0.0 when that is no version.
    static patch::VersionInfo GetNewestVersion();
    /// All but `newestVersion`. Throws XmlError for what is missing.
    static VersionParam parseVersionXml(pugi::xml_node root);
    static void OpenUrl(const std::string& url);
    static std::string makeLauncherTempDir();

    // Other ways to the version document. `text` is none after a failure, which is logged.

    /// By the platform configuration's "program_get_version". Throws unless its method is "get_by_url".
    static Job GetProgramNewestVersionInfo(std::optional<std::string>& text);
    static Job GetProgramVersionByUrl(std::string url, std::optional<std::string>& text);
    /// Does nothing.
    static Job GetDirInfoLoopCoroutine(std::string address, int port);

    /// Writes the file "UserData/previewswitch"; a failure is only logged. This client never reads it.
    static void SetPreviewSwitch(bool isOn);

    // Switches for previews and for a store's evaluation. In this client they are all off.
    static constexpr int m_previewVersion = 0;
    static constexpr bool m_isEvaluation = false;
    static constexpr bool m_isEvaluationUpdate = false;
    static constexpr std::string_view m_preview_update_addr{};
    static int PreviewVersion() { return m_previewVersion; }
    static bool IsEvaluation() { return m_isEvaluation; }
    static bool IsEvaluationUpdate() { return m_isEvaluationUpdate; }
    static bool GetPreviewSwitch() { return false; }
    static bool GetResBaseCanDowngrade() { return false; }
    static const VersionParam* NormalVersionParam() { return nullptr; }
    static const VersionParam* PreviewVersionParam() { return nullptr; }
};

}   // namespace startup
