#pragma once

#include <string>
#include <utility>

// What an editor may be told about a field or a class. Data only: the client has no editor that reads it.
namespace devtools {

/// Marks a member that only an editor uses.
struct OzmicEditorOnlyAttribute
{};

/// Lets the user choose a member's type.
struct TypeSelectorAttribute
{
    TypeSelectorAttribute(std::string memberMethod, std::string label)
        : MemberMethod(std::move(memberMethod)), Label(std::move(label))
    {}
    explicit TypeSelectorAttribute(std::string label) : Label(std::move(label)) {}

    std::string ToggleMemberName;
    bool CollapseOthersOnExpand = false;
    std::string MemberMethod;
    std::string Label;
};

/// Shows the members that name the same group together.
struct PropertyGroupAttribute
{
    std::string GroupName;
    float Order = 0;   // among the groups, ascending
};

/// A group that folds up.
struct MyFoldoutGroupAttribute : PropertyGroupAttribute
{
    MyFoldoutGroupAttribute(std::string groupName, std::string showIfMemberName, std::string iconString,
                            float labelDisBeginLeft, float order)
        : PropertyGroupAttribute{std::move(groupName), order}, IconString(std::move(iconString)),
          LabelDisFromLeft(labelDisBeginLeft), ShowIfMemberName(std::move(showIfMemberName))
    {}
    MyFoldoutGroupAttribute(std::string groupName, bool expanded, std::string showIfMemberName, std::string iconString,
                            float labelDisBeginLeft, float order)
        : MyFoldoutGroupAttribute(std::move(groupName), std::move(showIfMemberName), std::move(iconString),
                                  labelDisBeginLeft, order)
    {
        Expanded = expanded;
        HasDefinedExpanded = true;
    }

    /// For two declarations of one group: both get the expanded state that one of them defines, `other`'s first.
    void CombineValuesWith(MyFoldoutGroupAttribute& other)
    {
        if (other.HasDefinedExpanded) {
            Expanded = other.Expanded;
            HasDefinedExpanded = true;
        }
        if (HasDefinedExpanded)
            other.Expanded = Expanded;
    }

    bool Expanded = false;
    std::string IconString;
    float LabelDisFromLeft = 0;
    std::string ShowIfMemberName;
    std::string InlineButtonMethodName;
    bool HasDefinedExpanded = false;
};

/// The lowest value that a field may take.
struct MinAttribute
{
    float min = 0;
};

}   // namespace devtools
