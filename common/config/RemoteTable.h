#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

// One line of a table that is stored as text in a remote record. For a cell that can't be read the operations
// raise a FormatError that names line and cell.
class RemoteTableLine {
public:
    RemoteTableLine(int number, std::vector<std::string> cells) : _number(number), _cells(std::move(cells)) {}

    std::size_t Size() const { return _cells.size(); }
    const std::string& Text(std::size_t cell) const { return _cells.at(cell); }  // as it stands there
    int Int(std::size_t cell) const;
    int IntOr(std::size_t cell, int otherwise) const;
    float Float(std::size_t cell) const;
    [[noreturn]] void Fail(std::size_t cell, std::string_view message) const;

private:
    int _number;
    std::vector<std::string> _cells;
};

// All lines but empty ones and the first one, which names the columns.
std::vector<RemoteTableLine> ReadRemoteTable(std::string text);

}  // namespace ombrik
