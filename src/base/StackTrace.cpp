#include "base/StackTrace.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <elf.h>
#include <execinfo.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <sstream>

namespace {

struct Thrown {
    const void* exception;
    int depth;
    std::array<void*, 32> places;
};
std::array<Thrown, 16> latest;  // a ring buffer, as worker threads throw, too
std::size_t count = 0;
std::mutex lock;  // guards `latest` and `count`

// The symbol table of the program's own file, which also contains functions that aren't exported.
class Symbols {
public:
    Symbols() {
        int file = ::open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
        struct stat status {};
        if (file < 0 || ::fstat(file, &status) != 0) return;
        _size = std::size_t(status.st_size);
        void* mapped = ::mmap(nullptr, _size, PROT_READ, MAP_PRIVATE, file, 0);
        ::close(file);
        if (mapped != MAP_FAILED) _file = static_cast<const char*>(mapped);
    }
    ~Symbols() {
        if (_file) ::munmap(const_cast<char*>(_file), _size);
    }
    Symbols(const Symbols&) = delete;

    // The function at an address of the program, which was loaded at `base`. Null if there is no symbol for it.
    const char* find(std::uintptr_t place, std::uintptr_t base) const {
        if (!_file) return nullptr;
        auto& head = *at<Elf64_Ehdr>(0);
        if (head.e_type == ET_DYN) place -= base;  // symbols of other programs hold final addresses
        auto* sections = at<Elf64_Shdr>(head.e_shoff);
        for (int i = 0; i < head.e_shnum; ++i) {
            if (sections[i].sh_type != SHT_SYMTAB) continue;
            auto* symbols = at<Elf64_Sym>(sections[i].sh_offset);
            const char* names = at<char>(sections[sections[i].sh_link].sh_offset);
            for (std::size_t n = 0; n < sections[i].sh_size / sizeof(Elf64_Sym); ++n)
                if (place - symbols[n].st_value < symbols[n].st_size) return names + symbols[n].st_name;
        }
        return nullptr;
    }

private:
    template <class T>
    const T* at(std::size_t offset) const {
        return reinterpret_cast<const T*>(_file + offset);
    }

    const char* _file = nullptr;
    std::size_t _size = 0;
};

}  // namespace

std::string readableName(const char* symbol) {
    constexpr std::size_t LONGEST = 200;  // names of templates contain all their parameters
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, &status), std::free);
    return std::string(name ? name.get() : symbol).substr(0, LONGEST);
}

// Replaces the runtime's function that throws, to record the stack: when the exception is caught, the stack is gone.
using Throw = void(void* exception, void* type, void (*destroy)(void*));
[[noreturn]] Throw passThrow __asm__("__cxa_throw");

void passThrow(void* exception, void* type, void (*destroy)(void*)) {
    static const auto next = reinterpret_cast<Throw*>(::dlsym(RTLD_NEXT, "__cxa_throw"));
    {
        std::lock_guard guard(lock);
        Thrown& thrown = latest[count++ % latest.size()];
        thrown.exception = exception;
        thrown.depth = ::backtrace(thrown.places.data(), int(thrown.places.size()));
    }
    next(exception, type, destroy);
    std::abort();  // next() doesn't return
}

std::string stackOfCaught() {
    std::exception_ptr caught = std::current_exception();
    const void* exception = *reinterpret_cast<void* const*>(&caught);
    Thrown thrown{};
    {
        std::lock_guard guard(lock);
        for (std::size_t age = 1; age <= std::min(count, latest.size()) && !thrown.depth; ++age) {
            const Thrown& one = latest[(count - age) % latest.size()];
            if (one.exception == exception) thrown = one;
        }
    }
    Symbols symbols;
    Dl_info self{};
    ::dladdr(reinterpret_cast<void*>(&stackOfCaught), &self);
    std::string text;
    for (int i = 1; i < thrown.depth; ++i) {  // 0 is passThrow itself
        // A return address lies behind the call.
        auto place = reinterpret_cast<std::uintptr_t>(thrown.places[std::size_t(i)]) - 1;
        Dl_info info{};
        ::dladdr(reinterpret_cast<void*>(place), &info);
        const auto base = reinterpret_cast<std::uintptr_t>(info.dli_fbase);
        const char* name = info.dli_fbase == self.dli_fbase ? symbols.find(place, base) : info.dli_sname;
        std::ostringstream line;
        line << "\n    at ";
        if (name)
            line << readableName(name);
        else
            line << (info.dli_fname ? info.dli_fname : "?") << "+0x" << std::hex << place - base;
        text += line.str();
    }
    return text;
}
