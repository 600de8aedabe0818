/*
 * Reads, writes, lists and deletes files through POSIX calls and std::filesystem. The whole-file
 * calls rest on the piecewise ones: Files::Read asks a FileReader for everything, and Files::Write
 * takes a FileWriter through Append and Commit. A writer fills a part file beside its target,
 * which Commit flushes and renames over the target; a writer destroyed before that removes the
 * part file. Failed reads come back as nullopt, failed writes throw FileError.
 */
#include "engine/io/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>

#include "engine/io/full_disk.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Folders {
  std::string persistent = "userdata";
  std::string shipped = "content";
};
bool isDiskFull = false;

Folders& TheFolders() {
  static Folders folders;
  return folders;
}

}  // namespace

const std::string& Files::PersistentFolder() { return TheFolders().persistent; }
const std::string& Files::ShippedFolder() { return TheFolders().shipped; }
void Files::SetFolders(std::string persistent, std::string shipped) {
  TheFolders() = {std::move(persistent), std::move(shipped)};
}

std::optional<std::string> Files::Read(const std::string& path) {
  FileReader reader(path);
  // A missing file has size -1, which the reader refuses as a length, so it gives nothing; an
  // empty file gives an empty string.
  return reader.Read(0, reader.Size());
}

void Files::Write(const std::string& path, std::string_view bytes) {
  FileWriter writer(path);
  writer.Append(bytes);
  writer.Commit();
}

void Files::Copy(const std::string& from, const std::string& to) {
  auto bytes = Read(from);
  if (!bytes) throw FileError(fmt::format("can't read {}", from));
  Write(to, *bytes);
}

bool Files::Exists(const std::string& path) { return Size(path) >= 0; }

int64_t Files::Size(const std::string& path) {
  struct stat info;
  return stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode) ? info.st_size : -1;
}

bool Files::Delete(const std::string& path) {
  std::error_code error;
  // A missing path is no error to remove_all: it counts 0, and the result is false.
  auto count = fs::remove_all(path, error);
  if (error) throw FileError(fmt::format("can't delete {}: {}", path, error.message()));
  return count > 0;
}

std::vector<std::string> Files::List(const std::string& folder, bool deep) {
  std::vector<std::string> names;
  std::error_code error;
  // An error ends the walk and keeps the names found so far; a missing folder gives an empty list.
  for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
       entry.increment(error)) {
    if (entry->is_regular_file(error))
      names.push_back(fs::path(entry->path()).lexically_relative(folder).generic_string());
    // Must come before the increment, which would otherwise step down into the folder.
    if (!deep) entry.disable_recursion_pending();
  }
  std::sort(names.begin(), names.end());
  return names;
}

bool Files::IsPlainName(std::string_view name) {
  // The length 3 is needed: without it the literal would end at its zero byte, and names holding
  // one would pass.
  return !name.empty() && name != "." && name != ".." &&
         name.find_first_of(std::string_view("/\\\0", 3)) == name.npos;
}

std::string Files::Join(const std::string& folder, std::string_view name) {
  if (!IsPlainName(name)) throw FileError(fmt::format("not the name of a file: \"{}\"", name));
  return folder + (folder.ends_with('/') ? "" : "/") + std::string(name);
}

bool Files::IsInnerPath(std::string_view path) {
  // Each part between slashes must be a plain name. "a/b.png" is checked as "a" and "b.png"; "/a",
  // "a//b" and "a/" fail for their empty part.
  for (size_t start = 0;;) {
    auto end = std::min(path.find('/', start), path.size());
    if (!IsPlainName(path.substr(start, end - start))) return false;
    if (end == path.size()) return true;
    start = end + 1;
  }
}

FileReader::FileReader(const std::string& path) : _file(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
  struct stat info;
  if (_file >= 0 && fstat(_file, &info) == 0 && S_ISREG(info.st_mode)) _size = info.st_size;
}

FileReader::~FileReader() {
  if (_file >= 0) close(_file);
}

std::optional<std::string> FileReader::Read(int64_t offset, int64_t length) const {
  // Subtracting avoids an overflow of offset + length. With 10 bytes, offset 8 and length 3, 8 > 7
  // gives nothing.
  if (offset < 0 || length < 0 || offset > _size - length) return std::nullopt;
  std::string bytes(static_cast<size_t>(length), '\0');
  for (int64_t done = 0; done < length;) {
    // pread may deliver less than asked, so the loop goes on behind what it has. An end of file
    // before that means the file has shrunk.
    auto count = pread(_file, bytes.data() + done, static_cast<size_t>(length - done), offset + done);
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return std::nullopt;
    done += count;
  }
  return bytes;
}

bool FileReader::IsAt(const std::string& path) const {
  struct stat own, there;
  // Device and inode together identify a file. The open descriptor keeps the inode from being
  // given to another one meanwhile.
  return fstat(_file, &own) == 0 && stat(path.c_str(), &there) == 0 && own.st_ino == there.st_ino &&
         own.st_dev == there.st_dev;
}

FileWriter::FileWriter(std::string path) : _path(std::move(path)) {
  // Two writers of one file must not share the file beside it.
  static int count = 0;
  // In the target's own folder, so that the rename stays within one file system.
  _aside = fmt::format("{}.{}-{}.part", _path, getpid(), ++count);
  std::error_code error;
  // The error is left aside: without the folder, the open below fails and reports it.
  if (auto folder = fs::path(_path).parent_path(); !folder.empty()) fs::create_directories(folder, error);
  _file = open(_aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (_file < 0) Fail("open");
}

FileWriter::~FileWriter() {
  if (_file < 0) return;
  close(_file);
  unlink(_aside.c_str());
}

void SetDiskFull(bool isFull) { isDiskFull = isFull; }

void FileWriter::Append(std::string_view bytes) {
  if (isDiskFull) {
    errno = ENOSPC;
    Fail("write");
  }
  while (!bytes.empty()) {
    auto count = write(_file, bytes.data(), bytes.size());
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) Fail("write");
    bytes.remove_prefix(static_cast<size_t>(count));
    _size += count;
  }
}

void FileWriter::Commit() {
  if (fsync(_file) != 0) Fail("flush");
  // From here the destructor sees -1 and does nothing, so a failure must remove the part file
  // itself.
  if (close(std::exchange(_file, -1)) != 0 || Files::Size(_aside) != _size ||
      rename(_aside.c_str(), _path.c_str()) != 0) {
    // unlink may change errno, which Fail still has to report.
    int error = errno;
    unlink(_aside.c_str());
    errno = error;
    Fail("replace");
  }
}

void FileWriter::RemoveLeftovers(const std::string& folder) {
  // Goes by the ending alone, so no file meant to last may be named "*.part" there.
  for (auto& name : Files::List(folder, true))
    if (name.ends_with(".part")) unlink((folder + "/" + name).c_str());
}

void FileWriter::Fail(std::string_view what) {
  // Reads errno, so nothing that could change it may come between the failed call and this one.
  throw FileError(fmt::format("can't {} {}: {}", what, _path, std::strerror(errno)));
}

}  // namespace engine
