/** Lets the user take a photo or choose one of the phone; gives an address that the page can load. */
export async function pickPhoto(): Promise<string | undefined> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
  // Browsers ask by themselves.
  await Camera.requestPermissions?.().catch(() => undefined);
  const photo = await Camera.getPhoto({
    quality: 70,
    width: 1000,
    correctOrientation: true,
    allowEditing: false,
    resultType: CameraResultType.Uri,
    source: CameraSource.Prompt,
    // In a browser a file field that asks for the camera.
    webUseInput: true,
  });
  return photo.webPath;
}
