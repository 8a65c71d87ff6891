/*
 * Describes string and integer containers to the scripts and marks repeated keys in one of them.
 * Its entries point back to their owner, so a changed key makes the owner check the whole list
 * again.
 */
#include "foundation/containers/dictionaries.h"

#include <set>

namespace foundation {

void DictionaryStringToIntWarp::Describe(ClassRecord<DictionaryStringToIntWarp>& c)
{
    c.Value();
    c.Field("stiDic", &DictionaryStringToIntWarp::stiDic);
}

void ListIntWrapper::Describe(ClassRecord<ListIntWrapper>& c)
{
    c.Value();
    c.Field("val", &ListIntWrapper::val);
}

void SpecDictionaryStringIntWarp::Describe(ClassRecord<SpecDictionaryStringIntWarp>& c)
{
    c.Value();
    c.Field("simuDic", &SpecDictionaryStringIntWarp::simuDic);
    c.Method("OnCustomAttributeChange", &SpecDictionaryStringIntWarp::OnCustomAttributeChange);
}

SpecDictionaryStringIntWarp& SpecDictionaryStringIntWarp::operator=(const SpecDictionaryStringIntWarp& other)
{
    // The copied entries still point to the other owner, so each has to be redirected.
    simuDic = other.simuDic;
    for (SpectDictionaryStringToInt& entry : simuDic)
        entry.Father = this;
    return *this;
}

void SpecDictionaryStringIntWarp::OnCustomAttributeChange()
{
    std::set<std::string_view> keys;
    for (SpectDictionaryStringToInt& entry : simuDic) {
        // Entries that were put into the list from outside get their owner here.
        entry.Father = this;
        // The first entry with a key stays legal: keys a, b, a give false, false, true.
        entry.illegal = !keys.insert(entry.key).second;
    }
}

void SpectDictionaryStringToInt::OnKeyChange() const
{
    if (Father)
        Father->OnCustomAttributeChange();
}

}   // namespace foundation
