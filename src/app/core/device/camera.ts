/** Lets the user take or choose a photo; resolves to an address that the page can load. */
export async function pickPhoto(): Promise<string | undefined> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
  // Browsers ask for permission themselves.
  await Camera.requestPermissions?.().catch(() => undefined);
  const photo = await Camera.getPhoto({
    quality: 70,
    width: 1000,
    correctOrientation: true,
    allowEditing: false,
    resultType: CameraResultType.Uri,
    source: CameraSource.Prompt,
    // In a browser, use a file field that offers the camera.
    webUseInput: true,
  });
  return photo.webPath;
}
