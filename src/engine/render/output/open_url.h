#pragma once

#include <string>

namespace engine {

/// Has the system open a web address outside the application: the Android side if it answers, else the desktop of an
/// open window. A desktop gets only "http" and "https", since other addresses can start programs; they are logged. An
/// empty address opens nothing.
void OpenUrl(const std::string& url);

}   // namespace engine
