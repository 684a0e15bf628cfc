export const readFileAsBase64 = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onerror = () => reject(reader.error);
    reader.onload = () => {
      // A data URL.
      const [, content] = String(reader.result).split(',');
      if (content) resolve(content);
      else reject(new Error('Could not read base64 content from the file.'));
    };
    reader.readAsDataURL(file);
  });
