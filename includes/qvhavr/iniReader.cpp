/*
 * Parses an INI file into sections of keys with text values, and answers look-ups by name.
 * iniLoadFile checks the byte order mark, empties the object and feeds the file line by line to a
 * tParser, which adds or finds sections and keys; joinLines then merges values that were split
 * over numbered keys. Look-ups go through findSection and findKey and compare names by the same
 * rule of case as the parser. Options act during parsing, so iniSetOptions must come before
 * iniLoadFile.
 */
#include "includes/qvhavr/iniReader.h"

#include "platform/qvkwalp/statusCode.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <memory>
#include <optional>
#include <string_view>
#include <unistd.h>
#include <unordered_map>

namespace {
using tFile = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

std::string_view trim(std::string_view text)
{
    const auto isSpace = [](char c) { return std::isspace(static_cast<unsigned char>(c)) != 0; };
    const auto begin = std::find_if_not(text.begin(), text.end(), isSpace);
    // The backward search stops at begin, so text of nothing but spaces gives an empty view
    // instead of running past the start.
    const auto end = std::find_if_not(text.rbegin(), std::make_reverse_iterator(begin), isSpace).base();
    return {begin, end};
}

char toUpper(char c)
{
    return static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
}

// Must agree with getCommonSpelling(): two names are the same here exactly when their spellings
// there are equal, or merging and look-up would disagree.
bool isSameName(const tIniObject& ini, std::string_view a, std::string_view b)
{
    return ini.isCaseSensitive ? a == b : std::ranges::equal(trim(a), trim(b), {}, toUpper, toUpper);
}

// The same text for the same names.
std::string getCommonSpelling(const tIniObject& ini, std::string_view name)
{
    if (ini.isCaseSensitive) return std::string(name);
    std::string spelling(trim(name));
    std::ranges::transform(spelling, spelling.begin(), toUpper);
    return spelling;
}

// Decimal digits and nothing else.
std::optional<u32> parseDigits(std::string_view text)
{
    u32 value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The second test refuses trailing text, as in "12ab"; a number above 4294967295 fails by the
    // first.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

template <class Entries> auto* findByName(const tIniObject& ini, Entries& entries, std::string_view name)
{
    const auto found =
        std::ranges::find_if(entries, [&](const auto& e) { return isSameName(ini, e.name, name); });
    return found != entries.end() ? &*found : nullptr;
}

const tIniObject::tSection* findSection(const tIniObject& ini, const char* name)
{
    // Tries the section of the last hit first, which spares the search when several keys of one
    // section are read. The index is written even through a const object, so look-ups from several
    // threads need a lock.
    if (ini.lastSection < ini.sections.size() && isSameName(ini, ini.sections[ini.lastSection].name, name))
        return &ini.sections[ini.lastSection];
    const tIniObject::tSection* section = findByName(ini, ini.sections, name);
    if (section) ini.lastSection = section - ini.sections.data();
    return section;
}

const tIniObject::tKey* findKey(const tIniObject& ini, const char* section, const char* key)
{
    const tIniObject::tSection* found = findSection(ini, section);
    return found ? findByName(ini, found->keys, key) : nullptr;
}

class tParser {
public:
    explicit tParser(tIniObject& ini) : ini(ini) {}

    // Comments and lines without sense are ignored.
    void parseLine(std::string_view line)
    {
        line = trim(line);
        if (line.empty() || line.front() == ';') return;
        if (line.front() == '[')
            parseHeader(line.substr(1));
        else
            parseKey(line);
    }

private:
    void parseHeader(std::string_view line)
    {
        // Text behind the bracket is ignored. A header without a closing bracket or a name changes
        // nothing, so the keys after it still go to the section before.
        const std::size_t end = line.find(']');
        const std::string_view name = trim(line.substr(0, end));
        if (end != line.npos && !name.empty()) enterSection(name);
    }

    void parseKey(std::string_view line)
    {
        const bool colons = ini.options & kIniColons;
        const std::size_t end = line.find_first_of(colons ? "=:" : "=");
        if (end == line.npos) return;
        // With colons allowed, "a := 5" is cut at the colon and both characters are skipped, which
        // leaves "5".
        const std::size_t separator = line.substr(end).starts_with(":=") ? 2 : 1;
        const std::string_view name = trim(line.substr(0, end));
        const std::string_view value = trim(line.substr(end + separator));
        // This comes before the quotes are removed, so a value of two quotes is kept and ends up
        // empty, even without kIniEmptyValues.
        if (name.empty() || (value.empty() && !(ini.options & kIniEmptyValues))) return;

        // Keys ahead of the first header get a section of their own when colons are allowed;
        // otherwise they are dropped.
        if (!inSection && colons) enterSection("(null)");
        if (!inSection) return;
        std::vector<tIniObject::tKey>& keys = ini.sections[current].keys;
        // With merging, a repeated key takes the last value. Without it, both entries stay and
        // look-ups find the first.
        keys[findOrAdd(keys, keyPlaces[current], name)].value = removeQuotes(value);
    }

    void enterSection(std::string_view name)
    {
        current = findOrAdd(ini.sections, sectionPlaces, name);
        // Keeps one map of keys for each section, under the same index.
        keyPlaces.resize(ini.sections.size());
        inSection = true;
    }

    using tPlaces = std::unordered_map<std::string, std::size_t>; // by common spelling

    // Answers an index, not a pointer, because the vector may move its entries as it grows. The
    // maps start empty with the parser, so the object must have no sections then.
    template <class Entry>
    std::size_t findOrAdd(std::vector<Entry>& entries, tPlaces& places, std::string_view name)
    {
        const std::size_t end = entries.size();
        if (ini.mergesDuplicates) {
            const auto [known, isNew] = places.try_emplace(getCommonSpelling(ini, name), end);
            if (!isNew) return known->second;
        }
        entries.emplace_back(std::string(name));
        return end;
    }

    std::string_view removeQuotes(std::string_view value) const
    {
        const auto isQuotedBy = [&](char quote) {
            return value.size() >= 2 && value.front() == quote && value.back() == quote;
        };
        const bool quoted = (ini.options & kIniDoubleQuotes && isQuotedBy('"')) ||
                            (ini.options & kIniSingleQuotes && isQuotedBy('\''));
        return quoted ? value.substr(1, value.size() - 2) : value;
    }

    tIniObject& ini;
    tPlaces sectionPlaces;
    std::vector<tPlaces> keyPlaces; // by section
    std::size_t current = 0;
    bool inSection = false;
};

// "Path Line2" is number 2 of the lines of "Path".
constexpr std::string_view kLineSuffix = " Line";

// The digits must follow the suffix at once and reach the end of the name: "Path Line" and "Path
// Line2b" have no number.
std::optional<u32> getLineNumber(std::string_view name)
{
    const std::size_t end = name.find(kLineSuffix);
    return end == name.npos ? std::nullopt : parseDigits(name.substr(end + kLineSuffix.size()));
}

// A key of number 1 and the numbered keys right behind it become one, with the values in the order of
// numbers.
void joinLines(std::vector<tIniObject::tKey>& keys)
{
    auto kept = keys.begin();
    for (auto first = keys.begin(), end = first; first != keys.end(); first = end) {
        end = first + 1;
        if (getLineNumber(first->name) == 1u) {
            // The run ends at a key without a number or at the next number 1. Keys "Path Line1",
            // "Path Line3" and "Path Line2" with values "ab", "ef" and "cd" become "Path" with
            // "abcdef".
            end = std::find_if(end, keys.end(), [](const tIniObject::tKey& key) {
                return getLineNumber(key.name).value_or(1) == 1;
            });
            std::stable_sort(first + 1, end, [](const tIniObject::tKey& a, const tIniObject::tKey& b) {
                return getLineNumber(a.name) < getLineNumber(b.name);
            });
            // Only after the sort, because getLineNumber() needs the suffix.
            first->name.erase(first->name.find(kLineSuffix));
            for (auto next = first + 1; next != end; ++next) first->value += next->value;
        }
        // Moves the keys that stay to the front in one pass; the test avoids moving a key onto
        // itself.
        if (kept != first) *kept = std::move(*first);
        ++kept;
    }
    keys.erase(kept, keys.end());
}

// Puts the file behind a UTF-8 mark; marks of wider text are refused.
i32 skipByteOrderMark(std::FILE* file)
{
    char bytes[4];
    const std::string_view start(bytes, std::fread(bytes, 1, sizeof bytes, file));
    // The explicit length is needed because the mark begins with NUL characters. A file shorter
    // than four bytes gives a shorter view and simply matches fewer marks.
    if (start == std::string_view("\0\0\xFE\xFF", 4)) return kIniWideText;
    if (start.starts_with("\xFE\xFF") || start.starts_with("\xFF\xFE")) return kIniWideText;
    return std::fseek(file, start.starts_with("\xEF\xBB\xBF") ? 3 : 0, SEEK_SET);
}

// CR, LF and NUL end a line. An empty line means nothing, so CR LF needs no care.
i32 parseFile(tIniObject& ini, std::FILE* file)
{
    tParser parser(ini);
    std::string line;
    for (int c; (c = std::getc(file)) != EOF;) {
        if (c != '\r' && c != '\n' && c != '\0') {
            line += static_cast<char>(c);
            continue;
        }
        parser.parseLine(line);
        line.clear();
    }
    if (std::ferror(file)) return kIniNotRead;
    // The last line may lack an end mark.
    parser.parseLine(line);
    // Only when parsing is over: joining removes keys, and the indices in the parser's maps would
    // no longer fit.
    for (tIniObject::tSection& section : ini.sections) joinLines(section.keys);
    return 0;
}
}

// Null when the reserved argument is not 0 or memory has run out.
std::unique_ptr<tIniObject> iniCreate(u32 reserved)
{
    std::unique_ptr<tIniObject> ini;
    i32 memory = 0;
    if (reserved == 0) allocating(memory, [&] { ini = std::make_unique<tIniObject>(); });
    return ini;
}

i32 iniSetOptions(tIniObject& ini, u32 options)
{
    ini.options = options;
    return 1;
}

i32 iniLoadFile(tIniObject& ini, const char* fileName)
{
    const tFile file(std::fopen(fileName, "rb"), std::fclose);
    // Tells a file that exists but cannot be opened from one that is missing.
    if (!file) return access(fileName, F_OK) == 0 ? kIniNotOpened : kIniNoFile;
    if (const i32 result = skipByteOrderMark(file.get()); result < 0) return result;

    // Only now is the old content dropped, so a file that cannot be opened or has a refused mark
    // leaves the object as it was. A failure while parsing does not.
    ini.sections.clear();
    ini.lastSection = 0;
    i32 result = 0, memory = 0;
    return allocating(memory, [&] { result = parseFile(ini, file.get()); }) ? result : kIniNoMemory;
}

bool iniHasSection(const tIniObject& ini, const char* section)
{
    return findSection(ini, section) != nullptr;
}

bool iniHasKey(const tIniObject& ini, const char* section, const char* key)
{
    return findKey(ini, section, key) != nullptr;
}

// Answers 1 when the value is set, and 0 when the key is missing or empty. For anything but a
// decimal number it gives kIniNoNumber: "+5" is 5, while "-5" and "0x10" are refused. Except on 1,
// the caller's value stays.
i32 iniGetU32(const tIniObject& ini, const char* section, const char* key, u32& value)
{
    const tIniObject::tKey* found = findKey(ini, section, key);
    std::string_view text = found ? trim(found->value) : "";
    if (text.empty()) return 0;
    if (text.front() == '+') text.remove_prefix(1);
    const std::optional<u32> number = parseDigits(text);
    if (!number) return kIniNoNumber;
    value = *number;
    return 1;
}
