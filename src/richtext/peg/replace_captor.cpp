/*
 * Turns the captures of a match into output text. The captor of Root passes the process parameter
 * down as the environment; a replacing captor below takes its sink from there, announces its
 * capture with BeginAppend, writes, and closes with EndAppend. RemainByDefault and CleanByDefault
 * hand the captures inside them an inner sink that passes text on to the outer one, and the kind
 * of that inner sink decides what becomes of the text between captures. SetArray stands apart: it
 * stores slices in a vector and needs no sink.
 */
#include "richtext/peg/replace_captor.h"

namespace richtext::ReplaceCaptor {

namespace {

// An empty environment and a null SinkRef are both refused. The reference stays good only while
// some SinkRef, such as the one in `environment`, holds the sink.
IStringSink& SinkIn(const std::any& environment)
{
    if (!environment.has_value() || !std::any_cast<const SinkRef&>(environment))
        throw PatternException("a captor has no sink to write to");
    return *std::any_cast<const SinkRef&>(environment);
}

class StringBuilderSink final : public IStringSink
{
public:
    explicit StringBuilderSink(std::u16string& stringBuilder) : m_stringBuilder(stringBuilder) {}
    void Append(std::u16string_view piece) override { m_stringBuilder += piece; }

private:
    std::u16string& m_stringBuilder;
};

class ForwardProcessParamCaptor final : public ICaptor
{
public:
    std::any PreProcess(ICaptorState& state) override { return state.ProcessParam(); }
};

/// Writes what `replacement(capture, processParam)` returns.
template <class F>
class DelegateReplaceCaptor final : public ICaptor
{
public:
    DelegateReplaceCaptor(F replacement, std::any id) : m_replacement(std::move(replacement)), m_id(std::move(id)) {}
    std::any PreProcess(ICaptorState& state) override
    {
        const Substring capture = state.Capture();
        // The text is made before the sink hears of the capture, so a replacement that throws
        // leaves no BeginAppend without its EndAppend.
        const auto text = m_replacement(capture, state.ProcessParam());
        IStringSink& sink = SinkIn(state.Environment());
        sink.BeginAppend(capture, m_id);
        sink.Append(text);
        sink.EndAppend(capture);
        return {};
    }

private:
    F m_replacement;
    std::any m_id;
};

template <class F>
CaptorRef ReplaceWith(F replacement, std::any id)
{
    return std::make_shared<DelegateReplaceCaptor<F>>(std::move(replacement), std::move(id));
}

/// What the captures inside a by-default capture write to.
class ForwardingSink : public IStringSink
{
public:
    explicit ForwardingSink(IStringSink& baseSink) : m_baseSink(baseSink) {}
    void Append(std::u16string_view piece) final { m_baseSink.Append(piece); }

private:
    IStringSink& m_baseSink;
};

/// Copies the text between them, too.
class CopyingSink final : public ForwardingSink
{
public:
    CopyingSink(IStringSink& baseSink, int begin) : ForwardingSink(baseSink), m_currentPosition(begin) {}
    void BeginAppend(const Substring& capture, const std::any&) override
    {
        // Copies what lies between the previous capture and this one. For "a[b]c" with "[b]"
        // removed, this writes "a"; EndAppend then sets the position to 4, and the closing
        // CopyUpTo with end 5 writes "c", which makes "ac".
        CopyUpTo(capture.WholeString(), capture.Begin());
    }
    void EndAppend(const Substring& capture) override { m_currentPosition = capture.End(); }
    void CopyUpTo(std::u16string_view subject, int end)
    {
        // Captures that touch have nothing between them to copy.
        if (end > m_currentPosition)
            Append(subject.substr(m_currentPosition, end - m_currentPosition));
        m_currentPosition = end;
    }

private:
    // Index in the whole subject, not in the capture; the text before it is already copied or
    // replaced.
    int m_currentPosition;
};

class RemainByDefaultCaptor final : public CustomCaptor
{
public:
    using CustomCaptor::CustomCaptor;

private:
    std::any OnPreProcess(IStringSink& sink, ICaptorState& state) override
    {
        return SinkRef(std::make_shared<CopyingSink>(sink, state.Capture().Begin()));
    }
    void OnPostProcess(IStringSink&, ICaptorState& state, const std::any& childEnvironment) override
    {
        const Substring capture = state.Capture();
        // The cast relies on `childEnvironment` being what OnPreProcess returned. This copies the
        // tail behind the last inner capture, or the whole text if there was none.
        static_cast<CopyingSink&>(SinkIn(childEnvironment)).CopyUpTo(capture.WholeString(), capture.End());
    }
};

class CleanByDefaultCaptor final : public CustomCaptor
{
public:
    using CustomCaptor::CustomCaptor;

private:
    std::any OnPreProcess(IStringSink& sink, ICaptorState&) override
    {
        // A plain ForwardingSink ignores BeginAppend and EndAppend, so the text between inner
        // captures is dropped and the outer sink doesn't learn their ids.
        return SinkRef(std::make_shared<ForwardingSink>(sink));
    }
    void OnPostProcess(IStringSink&, ICaptorState&, const std::any&) override {}
};

}   // namespace

SinkRef Sink(std::u16string& stringBuilder)
{
    return std::make_shared<StringBuilderSink>(stringBuilder);
}

CaptorRef Root()
{
    // One instance can serve every grammar because the captor has no state.
    static const CaptorRef instance = std::make_shared<ForwardProcessParamCaptor>();
    return instance;
}

CaptorRef Replace(std::u16string replacement, std::any id)
{
    // The view points into the lambda's own `text`, which lives as long as the captor, so no
    // string is copied for a capture.
    return ReplaceWith(
        [text = std::move(replacement)](const Substring&, const std::any&) { return std::u16string_view(text); },
        std::move(id));
}

CaptorRef Replace(ReplaceDelegate replacement, std::any id)
{
    return ReplaceWith(std::move(replacement), std::move(id));
}

CaptorRef Remove(std::any id)
{
    // The sink still gets BeginAppend and EndAppend, which is how a surrounding RemainByDefault
    // skips the capture.
    return Replace(std::u16string(), std::move(id));
}

CaptorRef Remain(std::any id)
{
    return ReplaceWith([](const Substring& capture, const std::any&) { return capture.Value(); }, std::move(id));
}

CaptorRef RemainByDefault(std::any id)
{
    return std::make_shared<RemainByDefaultCaptor>(std::move(id));
}

CaptorRef CleanByDefault(std::any id)
{
    return std::make_shared<CleanByDefaultCaptor>(std::move(id));
}

std::any CustomCaptor::PreProcess(ICaptorState& state)
{
    IStringSink& sink = SinkIn(state.Environment());
    // Has to come before OnPreProcess: an outer CopyingSink writes the text in front of this
    // capture now, ahead of anything the derived class appends.
    sink.BeginAppend(state.Capture(), m_id);
    return OnPreProcess(sink, state);
}

void CustomCaptor::PostProcess(ICaptorState& state, const std::any& childEnvironment)
{
    IStringSink& sink = SinkIn(state.Environment());
    OnPostProcess(sink, state, childEnvironment);
    // Comes last, when the derived class has written everything; an outer CopyingSink resumes
    // behind this capture.
    sink.EndAppend(state.Capture());
}

}   // namespace richtext::ReplaceCaptor

namespace richtext::SimpleSink {

namespace {

class ArraySink final : public ICaptor
{
public:
    explicit ArraySink(int index) : m_index(index) {}
    std::any PreProcess(ICaptorState& state) override
    {
        // `at` throws std::out_of_range for a bad index, so the vector needs its full size
        // beforehand. A later capture with the same index replaces the earlier one. The slice is a
        // view, so the subject must outlive the slots.
        std::any_cast<const Slots&>(state.Environment())->at(m_index) = state.Capture();
        return {};
    }

private:
    int m_index;
};

}   // namespace

CaptorRef SetArray(int index)
{
    return std::make_shared<ArraySink>(index);
}

}   // namespace richtext::SimpleSink
