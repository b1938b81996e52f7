// Nothing that is read may ask for more than that, however damaged it is. Freed memory stays with the process: to give
// it back takes longer than most tests.
extern "C" const char* __asan_default_options() {
    return "max_allocation_size_mb=500:allocator_release_to_os_interval_ms=-1";
}

int main(int count, char** words) {
    testing::InitGoogleMock(&count, words);
    return RUN_ALL_TESTS();
}
