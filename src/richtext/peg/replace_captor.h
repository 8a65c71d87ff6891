#pragma once

#include "richtext/peg/pattern.h"

#include <string>

/// Captors that make output text of a match. Each writes into the sink that it finds as its environment; one that finds
/// none throws PatternException, one that finds something else std::bad_any_cast.
///
///     const Grammar grammar([] { return (P(u"[b]") / Remove() | 1) * 0 / RemainByDefault() / Root(); });
///     std::u16string output;
///     grammar.Root().Match(u"a[b]c")->ProcessCapture(Sink(output));
///
/// An `id` is handed to the sink with each replacement.
namespace richtext::ReplaceCaptor {

class IStringSink
{
public:
    virtual ~IStringSink() = default;
    /// The replacement of `capture` begins.
    virtual void BeginAppend(const Substring& /*capture*/, const std::any& /*replacementId*/) {}
    virtual void Append(std::u16string_view piece) = 0;
    virtual void EndAppend(const Substring& /*capture*/) {}
};
/// The type in which environments and process parameters hold a sink.
using SinkRef = std::shared_ptr<IStringSink>;

using ReplaceDelegate = std::function<std::u16string(const Substring& capture, const std::any& processParam)>;

/// Appends all to a text, which must outlive it.
SinkRef Sink(std::u16string& stringBuilder);

/// For the outermost node: hands the process parameter down as the environment.
CaptorRef Root();

// The captures inside these four see no sink.
CaptorRef Replace(std::u16string replacement, std::any id = {});
CaptorRef Replace(ReplaceDelegate replacement, std::any id = {});
CaptorRef Remove(std::any id = {});
CaptorRef Remain(std::any id = {});

/// Copies its text, with each capture inside it replaced by what that writes.
CaptorRef RemainByDefault(std::any id = {});
/// Writes only what the captures inside it write.
CaptorRef CleanByDefault(std::any id = {});

/// Replaces its capture by what a derived class appends to the sink.
class CustomCaptor : public ICaptor
{
public:
    explicit CustomCaptor(std::any id = {}) : m_id(std::move(id)) {}
    std::any PreProcess(ICaptorState& state) final;
    void PostProcess(ICaptorState& state, const std::any& childEnvironment) final;

protected:
    /// Returns the environment of the captures inside it.
    virtual std::any OnPreProcess(IStringSink& sink, ICaptorState& state) = 0;
    virtual void OnPostProcess(IStringSink& sink, ICaptorState& state, const std::any& childEnvironment) = 0;

private:
    std::any m_id;
};

}   // namespace richtext::ReplaceCaptor

namespace richtext::SimpleSink {

/// The environment that SetArray needs.
using Slots = std::shared_ptr<std::vector<Substring>>;

/// Stores its capture in that slot.
CaptorRef SetArray(int index);

}   // namespace richtext::SimpleSink
