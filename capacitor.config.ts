export default {
  appId: process.env.APP_ID ?? 'com.luhangtong.app',
  appName: '鹭航通',
  webDir: 'dist',
  // Logged plugin calls would show passwords.
  loggingBehavior: 'none',
  plugins: {
    // The first page closes it when it knows where to go.
    SplashScreen: { launchAutoHide: false },
  },
}
