// Nothing that is read may ask for more than that, however damaged it is.
extern "C" const char* __asan_default_options() {
    return "max_allocation_size_mb=500";
}

int main(int count, char** words) {
    testing::InitGoogleMock(&count, words);
    return RUN_ALL_TESTS();
}
