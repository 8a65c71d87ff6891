#pragma once

namespace script {

/// The client's side of the native library: where that finds the application's assets, and where its messages go.
class ANativeRuntime
{
public:
    /// Tells the library the folder behind "assets://", and takes its messages from now on.
    static void Init();

    /// Writes a message of the native library to the engine's log, at the level of its kind there; one of an unknown kind
    /// is dropped. Any thread.
    static void OzmicLog(int kind, const char* text);
    static void OzmicException(const char* text);

    /// Convert between UTF-16 and a code page; 936 means UTF-8 to the native library. The answer is the number of bytes
    /// (of units, the other way), also when there is no `output` to write them to. It is -1, and nothing is written, when
    /// they are more than `size` or the code page is unknown.
    static int WcsToMbsConverter(int codePage, const char16_t* input, int length, char* output, int size);
    static int MbsToWcsConverter(int codePage, const char* input, int length, char16_t* output, int size);
};

}   // namespace script
