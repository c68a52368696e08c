// soundgen RESOURCES OUT: makes every clip that the sheets Sfx, BGM and Speech name, from the notes in Sound/.
#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "data/csv/csv_reader.h"
#include "mix.h"

namespace {

namespace fs = std::filesystem;
using namespace sounds;

// `name` is also the file name of the CSV, `column` the header text that Clips looks for, and
// `ending` settles the channels too: what loops is written in stereo, the rest in mono.
struct Sheet {
  const char *name, *column, *folder;
  Ending ending;
};
constexpr Sheet Sheets[] = {{"Sfx", "Prefab:string", "SFX", Ending::FadesOut},
                            {"BGM", "ClipName:string", "BGM", Ending::Loops},
                            {"Speech", "FileName:string", "Speech", Ending::FadesOut}};

// FNV-1a over the record's name. The same name gives the same seed in each run, so the notes
// chosen for a clip stay as they are until its record is renamed.
unsigned SeedOf(std::string_view name) {
  unsigned seed = 2166136261u;
  for (char c : name) seed = (seed ^ unsigned(c)) * 16777619u;
  return seed;
}

// Written to the file byte for byte, so the order and width of the fields are the format itself.
struct WaveHeader {
  char riff[4] = {'R', 'I', 'F', 'F'};
  uint32_t rest;
  char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
  uint32_t formatSize = 16;
  uint16_t plain = 1, channels;
  uint32_t rate = uint32_t(Rate), bytesPerSecond;
  uint16_t bytesPerFrame, bits = 16;
  char data[4] = {'d', 'a', 't', 'a'};
  uint32_t size;
};
static_assert(sizeof(WaveHeader) == 44);

// Needs samples within -1 to 1, which Limited in mix.cpp sees to. Mono is the mean of both ears;
// stereo alternates left and right.
void WriteWave(const fs::path& path, const Sound& sound, bool stereo) {
  std::vector<int16_t> samples;
  for (size_t i = 0; i < sound.Size(); ++i) {
    const float left = sound.left[i] * 32767, right = sound.right[i] * 32767;
    samples.push_back(int16_t(stereo ? left : (left + right) / 2));
    if (stereo) samples.push_back(int16_t(right));
  }
  const uint32_t size = uint32_t(samples.size() * 2);
  const uint16_t channels = stereo ? 2 : 1, frame = uint16_t(channels * 2);
  // `rest` counts what follows the first 8 bytes: the other 36 of the header, then the samples.
  // Stereo takes 4 bytes a frame, so 22050 * 4 = 88200 bytes a second.
  const WaveHeader header{.rest = size + 36,
                          .channels = channels,
                          .bytesPerSecond = uint32_t(Rate) * frame,
                          .bytesPerFrame = frame,
                          .size = size};
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(&header), sizeof header);
  file.write(reinterpret_cast<const char*>(samples.data()), size);
  // A failed stream stays failed, so this also catches a path that could not be opened.
  if (!file) throw std::runtime_error(path.string() + " cannot be written");
}

// The clip of each record: what its sheet names, else the record's own name.
std::map<std::string, std::string> Clips(const fs::path& resources, const Sheet& sheet) {
  std::ifstream file(resources / "CSV" / (std::string(sheet.name) + ".csv"));
  std::stringstream text;
  text << file.rdbuf();
  data::CsvReader reader;
  reader.ReadFromString(text.str());
  std::map<std::string, std::string> clips;
  for (int row = 1; row < reader.Height(); ++row) {
    const std::string& record = reader.ReadCell(row, 0);
    int column = 0;
    while (reader.ReadCell(0, column) != sheet.column) ++column;
    const std::string& named = reader.ReadCell(row, column);
    // When two records name the same clip, the first row keeps it, as emplace doesn't replace.
    if (!record.empty()) clips.emplace(named.empty() ? record : named, record);
  }
  return clips;
}

// Instruments and scores are read before a folder is emptied, so a line that can't be read leaves
// the old clips in place. The typing clip has to come after the loop, which clears SFX.
void Make(const fs::path& resources, const fs::path& out) {
  const std::map<std::string, Instrument> instruments = ReadInstruments(resources / "Sound/instruments.txt");
  ScoreBook book;
  for (const char* name : {"effects", "music", "speech"}) book.Read(resources / "Sound" / (std::string(name) + ".txt"));
  for (const Sheet& sheet : Sheets) {
    fs::remove_all(out / sheet.folder);
    fs::create_directories(out / sheet.folder);
    for (const auto& [clip, record] : Clips(resources, sheet)) try {
        const Sound sound = Mix(book.Find(record), instruments, sheet.ending, SeedOf(record));
        WriteWave(out / sheet.folder / (clip + ".wav"), sound, sheet.ending == Ending::Loops);
      } catch (const std::exception& error) {
        // Mix doesn't know the record, so its name is added here. The first clip that fails ends
        // the run.
        throw std::runtime_error(record + ": " + error.what());
      }
  }
  // Named by the template of dialogues, not by a record: loops while a line is typed.
  WriteWave(out / "SFX/Typing.wav", Mix(book.Find("SFX_TYPING"), instruments, Ending::Loops, 1), false);
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc != 3) throw std::runtime_error("soundgen RESOURCES OUT");
  Make(argv[1], argv[2]);
} catch (const std::exception& error) {
  fmt::print(stderr, "soundgen: {}\n", error.what());
  return 1;
}
