#include <cstdio>

int main(int argc, char** argv) {
    std::puts("Client 0.1");
    for (int i = 1; i < argc; ++i)
        std::printf("option %s\n", argv[i]);
}
