#pragma once

#include "richtext/chat/chat_hooks.h"
#include "richtext/peg/replace_captor.h"

// The chat's markup, and the four grammars that convert it. Each matches every text to its end.
//
//     [ff8000]orange[-]         a colour span; spans nest, and the reset may be missing
//     [item 42,3]               an input item: a type of 1 to 5 letters and up to three parameters
//     {item:42:Sword}           a text item: type, parameter, text
//     \[                        a backslash keeps the next unit from being markup
namespace richtext {

/// The process parameter of the input-item grammar, as a pointer. That of the others is a sink.
struct ChatItemPatternState
{
    enum class SourceType
    {
        Input,
        Server
    };
    enum class DestType
    {
        Clear,
        ClearByType,
        Client,
        Text
    };

    static ChatItemPatternState MakeInput(DestType destType, ReplaceCaptor::SinkRef sink);
    static ChatItemPatternState MakeClearByTypeInput(std::optional<std::u16string> clearType,
                                                     ReplaceCaptor::SinkRef sink);
    static ChatItemPatternState MakeServer(DestType destType, ReplaceCaptor::SinkRef sink,
                                           ChatHooks::ContentList serverItemContentList);

    /// Appends an item's data, if it has any.
    void GenerateItemHelper(const std::optional<std::string>& data);
    std::optional<std::u16string> GetServerItemContent(int index) const;

    SourceType sourceType = SourceType::Input;
    DestType destType = DestType::Clear;
    ReplaceCaptor::SinkRef sink;
    std::optional<std::u16string> clearType = {};
    std::shared_ptr<net::Octets> inputItemData = {};   // null until an item gives data
    int inputItemIndex = 0;                            // how many have
    ChatHooks::ContentList serverItemContentList = {};
};

// Each builds the nodes of one Grammar. Without `rememberFailures` the output is the same, but a hostile text takes
// exponential time.

Pattern* BuildRemoveColorCodePattern();
Pattern* BuildChatItemPattern();
Pattern* BuildRichTextPattern(bool rememberFailures = true);
Pattern* BuildPlainTextPattern(bool rememberFailures = true);

}   // namespace richtext
