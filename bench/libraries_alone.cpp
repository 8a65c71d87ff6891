// Does nothing and exits with zero, which main returns implicitly.
int main() {}
